/*
 * Describes the ten screens of the planned application as plain data: a heading, an aim, what the
 * screen contains, a note on privacy or fairness, and a drawing. The texts are in French and ready
 * for display. The drawings are imported ready-made from the wireframes module, and targetTab
 * links a screen to the tab of this page where its subject can be tried. Nothing is computed here,
 * so a change is an edit of one entry, provided that its number stays the same in the places that
 * repeat it.
 */
import type { Markup } from '../../../shared/markup';
import type { TabId } from './page';
import {
  charactersWireframe,
  decksWireframe,
  duelWireframe,
  friendsWireframe,
  homeWireframe,
  lobbyWireframe,
  observerWireframe,
  salonWireframe,
  tableWireframe,
  talkWireframe,
} from './wireframes';

/**
 * One screen of the presentation. No field is optional, so the compiler reports an entry that
 * lacks its note or its drawing. The type does not check that number, id and title agree; that is
 * left to whoever edits the list.
 */
export interface ScreenMockup {
  /**
   * Made of scr, the screen's number and a few English words, as in scr_4_active_table, and
   * different for each entry. As the number is part of it, moving a screen changes its id too.
   */
  id: string;
  /**
   * Counts from 1 to 10 in the order of the list. It is written by hand and not derived from the
   * position, so a screen inserted in the middle means renumbering those after it.
   */
  num: number;
  /**
   * Repeats the number in its opening words, « Écran 4 — », so it has to be edited along with num
   * and id.
   */
  title: string;
  /**
   * A caption and not a grouping key: the ten entries have ten different texts, even where they
   * lead to the same tab.
   */
  category: string;
  /** Where the screen's features work on this page. */
  targetTab: TabId;
  /**
   * One sentence that begins with an infinitive and says what the player or the host should manage
   * to do on the screen.
   */
  uxGoal: string;
  /**
   * Short sentences to be read as a list. The entries have four each, though the type accepts
   * another number.
   */
  components: string[];
  /**
   * Text for the reader, which enforces nothing. It says what stays hidden or cannot be gained on
   * the screen, such as the opponents' cards on screen 4, and on screen 5 what a new deal does to
   * the attacks in progress.
   */
  securityNote: string;
  /**
   * Markup as made by the shared helper, not a string, despite the name. It is a constant built
   * when the wireframes module loads, so it cannot follow later changes in the state of the game.
   */
  wireframeHtml: Markup;
}

/**
 * Several tabs serve more than one screen: screens 4 to 7 lead to the game, 2 and 3 to the lobby.
 * Some sentences restate rules that live in code and must be kept in step by hand. Screen 2, for
 * instance, names the limits of 15 and 0 cards that bankVerdict applies in the lobby, and the six
 * signs that drawTableCode draws.
 */
export const APP_SCREENS_MOCKUPS: ScreenMockup[] = [
  {
    id: 'scr_1_home_auth',
    num: 1,
    title: 'Écran 1 — Accueil, Mode Invité & Connexion Compte',
    category: 'Onboarding & Authentification',
    targetTab: 'social',
    uxGoal:
      'Jouer hors ligne en un clic et sans compte, ou faire de son profil invité un compte permanent, sans rien perdre ni rien compter deux fois.',
    components: [
      'Pimlo accueille le joueur, animé, avec un conseil de jeu.',
      'Deux grands boutons ouvrent les modes principaux : hors ligne et table privée.',
      'Le formulaire de connexion rattache le profil invité au compte.',
      'Les conditions et la politique de confidentialité restent à portée de main.',
    ],
    securityNote:
      "L'adresse e-mail privée et le code de récupération à usage unique ne sont jamais visibles des autres joueurs.",
    wireframeHtml: homeWireframe,
  },
  {
    id: 'scr_2_lobby_setup',
    num: 2,
    title: 'Écran 2 — Préparation de Table Privée (Code 6 car. & Banque)',
    category: 'Configuration Hôte & Invitations',
    targetTab: 'lobby',
    uxGoal:
      "Donner à l'hôte la main sur les invitations, sur les 2 à 20 places et sur la banque, dont le calcul reste sous ses yeux.",
    components: [
      'On invite par un code à 6 caractères, un lien ou un QR code.',
      'Une réserve de 15 cartes ou moins déclenche un avertissement ; à 0 ou moins, le lancement est bloqué.',
      'Les pénalités du 7 et du Joker et les défenses se règlent avant la partie.',
      'Des robots de trois niveaux complètent la table.',
    ],
    securityNote: "Les invités jouent avec les paquets débloqués par l'hôte, sans avoir à les acheter.",
    wireframeHtml: lobbyWireframe,
  },
  {
    id: 'scr_3_salon_proposals',
    num: 3,
    title: 'Écran 3 — Propositions de Salon & Validation Copie Figée',
    category: 'Personnalisation Partagée & Prêt',
    targetTab: 'lobby',
    uxGoal:
      "Laisser chacun proposer son salon avant le lancement, puis l'hôte en valider une copie figée pour toute la table.",
    components: [
      "L'hôte regarde un salon en aperçu avant de le valider.",
      'La copie validée ne bouge plus, même si son propriétaire change son salon.',
      "Quand une proposition est retirée ou que son auteur part, le salon de l'hôte revient de lui-même.",
      "Chacun confirme qu'il est « Prêt » ; changer une règle importante remet les confirmations à zéro.",
    ],
    securityNote: "Jouer dans le salon d'un autre ne débloque jamais ses objets dans sa propre collection.",
    wireframeHtml: salonWireframe,
  },
  {
    id: 'scr_4_active_table',
    num: 4,
    title: 'Écran 4 — Table de Jeu Active (> 2 Joueurs & Confidentialité)',
    category: 'Cœur du Jeu & Manchier Éliminatoire',
    targetTab: 'game',
    uxGoal:
      "Lire d'un coup d'œil la carte de référence, la banque et les contraintes, pendant que les mains adverses restent secrètes.",
    components: [
      'Les adversaires entourent la table, sans compteur de cartes.',
      'Au centre, la banque et la carte de référence, avec une place sous la pile.',
      'Un bandeau annonce la pénalité, la famille ou la couleur demandée.',
      'La main se déploie en éventail et plusieurs cartes se choisissent ensemble.',
    ],
    securityNote: "Personne ne reçoit les cartes des adversaires ni leur nombre, pas même l'hôte.",
    wireframeHtml: tableWireframe,
  },
  {
    id: 'scr_5_duel_double_zobra',
    num: 5,
    title: 'Écran 5 — Mode Duel (As Accompagné & Double Zobra)',
    category: 'Règles Spéciales à 2 Joueurs Actifs',
    targetTab: 'game',
    uxGoal: "Adapter l'écran et les règles dès qu'il ne reste que deux joueurs actifs.",
    components: [
      "L'As se pose accompagné d'une carte de la même famille.",
      'Une fenêtre propose le Double Zobra à qui peut encore répondre.',
      'Pimlo distribue alors deux cartes de plus à chacun.',
      'Aucun duel ne se gagne sur un dernier As posé seul.',
    ],
    securityNote: 'La redistribution clôt les attaques en cours, et le premier à avoir vidé sa main reprend.',
    wireframeHtml: duelWireframe,
  },
  {
    id: 'scr_6_post_zobra_observer',
    num: 6,
    title: 'Écran 6 — Mode Observation Post-Zobra (Lecture Seule)',
    category: 'Privilège des Joueurs Qualifiés',
    targetTab: 'game',
    uxGoal:
      "Permettre à qui a fini de regarder la main d'un adversaire encore actif, sans y toucher, jusqu'à la fin de la manche.",
    components: [
      'Un bandeau rappelle que la main est en lecture seule.',
      "On passe d'un joueur actif à l'autre d'un seul geste.",
      'Les cartes observées ne se choisissent pas et ne se jouent pas.',
      'La discussion et les réactions restent ouvertes.',
    ],
    securityNote: 'Le serveur retire ce droit dès la manche suivante. Une élimination ne le donne pas.',
    wireframeHtml: observerWireframe,
  },
  {
    id: 'scr_7_voice_chat_moderation',
    num: 7,
    title: 'Écran 7 — Discussions (Écrit, Vocal 45s, Direct WebRTC & Hôte)',
    category: 'Communication Temps Réel & Confort',
    targetTab: 'game',
    uxGoal:
      'Parler comme on veut, par écrit, par message vocal ou en direct, avec un micro et une écoute qui se règlent chacun de son côté.',
    components: [
      'Un message vocal dure 45 secondes au plus, se réécoute et part directement.',
      "Couper son micro laisse entendre les autres, et couper l'écoute laisse parler.",
      "L'hôte autorise ou bloque l'écrit, les vocaux, le direct et les réactions.",
      'Six réactions animent la table, avec une pause contre les rafales.',
    ],
    securityNote:
      "Passer en arrière-plan coupe aussitôt le micro. Quand l'hôte lève un blocage, aucun micro ne se rouvre tout seul.",
    wireframeHtml: talkWireframe,
  },
  {
    id: 'scr_8_studio_3d_characters',
    num: 8,
    title: 'Écran 8 — Studio Personnages 3D & Manipulation Individuelle',
    category: 'Avatars 3D Volumétriques (360°)',
    targetTab: 'avatars3d',
    uxGoal:
      'Regarder, déplacer, tourner à 360° et articuler chacun des cinq personnages 3D, sans bouger les autres.',
    components: [
      'Trois modes de geste : tourner, déplacer, articuler.',
      'Chaque personnage a ses propres animations.',
      'Couronne, haut-de-forme, casque ou visière : les accessoires se changent sur place.',
      'Des cartes en orbite accompagnent le personnage choisi.',
    ],
    securityNote: "Les avatars ne changent que l'apparence et suivent le réglage des animations réduites.",
    wireframeHtml: charactersWireframe,
  },
  {
    id: 'scr_9_cards_decks_tiers',
    num: 9,
    title: 'Écran 9 — Catalogue 3D Cartes & Paquets (Du Free au Mythique 24K)',
    category: 'Collection, Boutique Google Play & Aperçu 3D',
    targetTab: 'cards3d',
    uxGoal:
      'Découvrir en 3D les huit cartes spéciales et les cinq paliers de paquets de 54 cartes, en les essayant gratuitement.',
    components: [
      'Les cinq paliers se comparent côte à côte.',
      "La boîte s'ouvre et ses cartes se déploient en éventail.",
      'Chaque carte se tourne à 360° : recto, verso et tranche.',
      'Les achats passent par la boutique et se restaurent sur un autre appareil.',
    ],
    securityNote: 'Aucun achat ne montre une main cachée ni ne favorise la distribution.',
    wireframeHtml: decksWireframe,
  },
  {
    id: 'scr_10_friends_tutorial_gdpr',
    num: 10,
    title: 'Écran 10 — Amis (Code 8 car.), Didacticiel Pimlo & RGPD',
    category: 'Social, Apprentissage & Conformité Google Play',
    targetTab: 'tutorial',
    uxGoal: 'Retrouver ses amis par un code permanent, apprendre avec Pimlo et rester maître de ses données.',
    components: [
      'Un code ami à 8 caractères, distinct du code de table, ne change jamais.',
      'Les quatre exercices de Pimlo sont isolés des vraies parties.',
      'Les statistiques restent séparées, sans doublon après une reconnexion.',
      "L'export des données et la suppression du compte se demandent ici.",
    ],
    securityNote:
      "Le salon d'un ami se visite en lecture seule, et jamais on ne quitte une partie en cours sans confirmation.",
    wireframeHtml: friendsWireframe,
  },
];
