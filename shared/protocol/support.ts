/** What a request to the team may be about, in the order in which it is offered. */
export const SUPPORT_CATEGORIES = {
  account: 'Compte et connexion',
  email: 'Confirmation d’e-mail',
  game: 'Parties et règles',
  technical: 'Problème technique',
  shop: 'Boutique et objets',
  payment: 'Paiements',
  report: 'Signalement',
  other: 'Autre demande',
};

export interface SupportTicket {
  /** Its first eight characters are the reference that players read. */
  id: string;
  subject: string;
  category: string;
  status: 'open' | 'waiting' | 'closed';
  body: string;
  /** Milliseconds since the epoch, like every moment here. */
  createdAt: number;
  updatedAt: number;
}

export interface SupportReply {
  ticketId: string;
  sender: 'player' | 'team';
  /** Who answered for the team. */
  author?: string;
  body: string;
  createdAt: number;
  /** The team considers the request settled. */
  closes?: boolean;
}

/** Reply of `GET /v1/support`. */
export interface Support {
  tickets: SupportTicket[];
  replies: SupportReply[];
  categories: Record<string, string>;
  /** How many requests the player has made; the list holds the latest. */
  total: number;
  /** False when this server can send no e-mail. */
  mailConfigured?: boolean;
}
