import type { Conversation } from './protocol/room';
import { asList, asRecord, isRecord, isText } from './values';

/** The live-voice protocol that the application announces. */
export const VOICE_PROTOCOL = 2;

export const DEFAULT_CONVERSATION: Readonly<Conversation> = {
  text: true,
  recorded: true,
  live: true,
  reactions: true,
  muteAll: false,
  mutedIds: [],
};

const FLAGS = ['text', 'recorded', 'live', 'reactions', 'muteAll'] as const;
type Flag = (typeof FLAGS)[number];
const isFlag = (key: string): key is Flag => (FLAGS as readonly string[]).includes(key);

/** A sound policy out of any value; ids of people who left drop out of it. */
export function normalizeConversation(input: unknown, memberIds: readonly string[]): Conversation {
  const given = asRecord(input);
  const muted = asList(given.mutedIds).filter((id) => isText(id) && memberIds.includes(id)) as string[];
  const policy: Conversation = { ...DEFAULT_CONVERSATION, mutedIds: [...new Set(muted)] };
  for (const flag of FLAGS) {
    const value = given[flag];
    if (typeof value === 'boolean') policy[flag] = value;
  }
  return policy;
}

/** Whether the others may hear this member on the live microphone. */
export function maySpeak(policy: Conversation, memberId: string): boolean {
  return policy.live && !policy.muteAll && !policy.mutedIds.includes(memberId);
}

/** The host's change as a whole, or an error with a sentence for the host. */
export function changeConversation(
  policy: unknown,
  input: { settings?: unknown; targetId?: unknown; muted?: unknown },
  memberIds: readonly string[],
): Conversation {
  const changed = normalizeConversation(policy, memberIds);
  const { settings, targetId, muted } = input;
  if (settings !== undefined) {
    if (!isRecord(settings)) throw new Error('Réglages de discussion invalides.');
    for (const [key, value] of Object.entries(settings)) {
      if (!isFlag(key) || typeof value !== 'boolean') throw new Error('Réglages de discussion invalides.');
      changed[key] = value;
    }
  }
  if (targetId !== undefined) {
    if (!isText(targetId) || !memberIds.includes(targetId) || typeof muted !== 'boolean') {
      throw new Error('Joueur ou état de microphone invalide.');
    }
    changed.mutedIds = changed.mutedIds.filter((id) => id !== targetId);
    if (muted) changed.mutedIds.push(targetId);
  }
  return changed;
}

export interface Reaction {
  /** The exact characters that are sent and compared. */
  emoji: string;
  /** What the interface reads out. */
  label: string;
}

const REACTION_ROWS: readonly [emoji: string, label: string][] = [
  ['👍', 'J’aime'],
  ['😂', 'Rire'],
  ['😮', 'Surprise'],
  ['👏', 'Bravo'],
  ['🔥', 'Bien joué'],
  ['\u2764\ufe0f', 'Cœur'],
  ['🤝', 'Belle partie'],
  ['😎', 'Confiant'],
  ['🤔', 'Réflexion'],
  ['🥳', 'Fête'],
  ['🍀', 'Bonne chance'],
  ['🏆', 'Victoire'],
  ['😭', 'Larmes'],
  ['😢', 'Triste'],
  ['😔', 'Déçu'],
  ['😀', 'Sourire'],
  ['😄', 'Grand sourire'],
  ['🤣', 'Fou rire'],
  ['😉', 'Clin d’œil'],
  ['🥰', 'Tendresse'],
  ['🤩', 'Émerveillé'],
  ['😅', 'Ouf'],
  ['🤯', 'Incroyable'],
  ['😤', 'Déterminé'],
  ['😴', 'Sommeil'],
  ['🙌', 'Joie'],
  ['💪', 'Courage'],
  ['🙏', 'Merci'],
  ['👀', 'Je regarde'],
  ['🤫', 'Chut'],
  ['💛', 'Cœur doré'],
  ['✨', 'Étincelles'],
  ['🎉', 'Célébration'],
  ['🎯', 'Dans le mille'],
  ['🃏', 'Joker'],
  ['🎲', 'Dé'],
  ['👋', 'Salut'],
  ['✅', 'Prêt'],
  ['⏳', 'Un instant'],
  ['👌', 'Parfait'],
];

/** The quick reactions, in the order in which they are offered. */
export const REACTIONS: readonly Reaction[] = REACTION_ROWS.map(([emoji, label]) => ({ emoji, label }));
