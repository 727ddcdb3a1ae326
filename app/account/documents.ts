/*
 * Draws the page of texts on privacy, conditions, community, purchases and data deletion, with a
 * row of filters above one article. The texts are a constant map built when the module loads, so a
 * redraw picks from finished markup. Which one shows depends on the tab kept in the shared state,
 * and nothing here writes to it. The filters and the buttons in the texts carry data attributes
 * alone, so their clicks have to be handled outside this module.
 */
import { state } from '../core/state';
import { fact, filters, header, html, icon, type Markup } from '../kit/index';
import './documents.css';
import './profile/local-data';

/**
 * Two wordings for one section: `name` is the short label in the filter row and `title` the
 * heading of the article. For 'privacy' these are « Confidentialité » and « Vos données,
 * simplement ».
 */
interface Tab {
  name: string;
  title: string;
  body: Markup;
}

/**
 * A Map keeps the order of insertion, which is therefore the order of the filters, from 'privacy'
 * to 'deletion'. The figures in the texts, such as 24 hours, 60 messages or 180 days, are written
 * out by hand and read from no setting, so a change to the rules they describe has to be made here
 * too.
 */
const TABS = new Map<string, Tab>([
  [
    'privacy',
    {
      name: 'Confidentialité',
      title: 'Vos données, simplement',
      body: html`${fact(
        'home',
        'Sur cet appareil',
        'Votre profil invité, vos préférences, vos objets équipés, vos salons nommés et vos parties contre les robots restent ici.',
      )}${fact(
        'wifi',
        'En ligne, même en invité',
        'Pour jouer en ligne, le serveur garde votre profil, vos amis, vos salons et vos conversations. Un profil invité resté un an sans visite y est effacé, sauf s’il a payé des objets.',
      )}${fact(
        'user',
        'Avec un compte',
        'Le serveur garde un identifiant, votre adresse e-mail, votre mot de passe sous une forme illisible et les réglages que vous synchronisez. Le mot de passe n’est jamais enregistré sur l’appareil. Un compte dont l’adresse n’a pas été confirmée est effacé après un mois sans visite, ou un an si vous avez déjà joué en ligne.',
      )}${fact(
        'users',
        'Dans les salons',
        'Un salon inactif se ferme après 24 heures. Sa conversation garde au plus 60 messages et 16 Mo de messages audio.',
      )}${fact(
        'chat',
        'Historique des messages écrits',
        'Les messages du salon qu’un signalement concerne sont conservés à part, pour l’assistance et les exports autorisés : 180 jours par défaut après son traitement, selon le réglage du serveur. Ils le restent si le salon se ferme ou si un profil est supprimé.',
      )}${fact('mic', 'Vocal en direct', 'Il n’est pas enregistré.')}`,
    },
  ],
  [
    'terms',
    {
      name: 'Conditions',
      title: 'Utilisation de cette version',
      body: html`<p>Korvane vous permet de jouer aux cartes contre des robots, de personnaliser votre salon et de lire les règles avant chaque partie. Les comptes, les e-mails et les achats ne fonctionnent que si votre serveur les propose.</p>
<p>Korvane n’est pas encore sorti. Éditeur, pays, public, prix et assistance seront précisés ici avant sa sortie. Ce texte préparatoire ne remplace pas les conditions définitives.</p>`,
    },
  ],
  [
    'community',
    {
      name: 'Communauté',
      title: 'Autour d’une même table',
      body: html`<p>Respectez les autres joueurs. Les menaces, le harcèlement, les propos haineux, les contenus sexuels imposés et la divulgation de données privées n’ont leur place ni dans les pseudos, ni dans les profils, ni dans les conversations.</p>
<p>Un comportement vous gêne ? Signalez-le depuis l’aide ou le salon. L’équipe d’assistance reçoit les signalements. Vous pouvez suivre votre demande et lui répondre dans « Aide et assistance ».</p>`,
    },
  ],
  [
    'purchases',
    {
      name: 'Achats',
      title: 'Objets offerts et premium',
      body: html`<p>Les objets offerts s’utilisent tout de suite. Vous pouvez examiner les modèles premium sans les acheter. Tant que le service de paiement n’est pas actif, cette version ne prend pas d’argent et ne vend rien ; les prix définitifs viendront de lui.</p>
<p>Une finition de carte change seulement son apparence : jamais les règles, la distribution ni l’accès aux mains cachées.</p>`,
    },
  ],
  [
    'deletion',
    {
      name: 'Export et suppression',
      title: 'Exporter et supprimer mes données locales',
      body: html`<p>L’export contient vos préférences, votre profil invité, votre collection et vos sauvegardes locales. Il ne contient ni codes ni jetons de connexion, ni mots de passe, ni messages vocaux.</p>
<button type="button" class="btn" data-export-local>${icon('download')}Exporter mes données</button><hr>
<p>Supprimer les données de cet appareil efface ses parties locales, ses objets équipés et ses préférences. Depuis « Mon compte », vous pouvez exporter votre profil et vos préférences, ou supprimer le compte du serveur après avoir confirmé votre mot de passe.</p>
<button type="button" class="btn link" data-account-mode="login">Mon compte${icon('arrow')}</button>
<button type="button" class="btn danger" data-local-delete-step>Supprimer mes données locales</button>`,
    },
  ],
]);

/** What players may want to know about their data and the service, and what they can do about it. */
export function legalScreen(): Markup {
  // An unset or unknown tab falls back to 'privacy', while 'terms' stays 'terms'. The `!` holds
  // because an unset tab doesn't get through the check before it.
  const chosen = TABS.has(state.account.legalTab ?? '') ? state.account.legalTab! : 'privacy';
  // `chosen` is either a key that has just been found or the literal 'privacy'. Renaming or
  // removing that entry would make this line throw for whoever arrives without a tab.
  const { title, body } = TABS.get(chosen)!;
  // The row gets `chosen` and not the raw tab, so that the marked filter and the article agree
  // after a fallback too. Spreading the map gives pairs of id and section, cut down here to id and
  // label.
  return html`<div class="documents">${header(
    'Documents et données',
    'Confidentialité, règles du service et gestion de vos données.',
  )}${filters(
    'Documents',
    'data-legal',
    [...TABS].map(([id, { name }]) => [id, name]),
    chosen,
  )}<article class="stack"><h2>${title}</h2>${body}</article></div>`;
}
