import { html } from '../../../shared/markup';
import { dressTable, renderLobby } from './lobby';
import {
  byId,
  closeModal,
  onClick,
  onRowClick,
  onSubmit,
  openModal,
  renderAll,
  SNAPSHOT,
  saveOfflineState,
  setPimloSpeech,
  show,
  switchTab,
  updateStatsUI,
  write,
} from './page';
import { redraw } from './redraw';
import { renderLudoStyleSimulator } from './simulator';
import { appState, type Friend, newRecoveryCode, SALON_THEMES, type SalonTheme } from './state';
import { forgetTalk } from './talk';

const { profile } = appState;
const GUEST = 'Joueur_Tinka';

const field = (id: string) => byId<HTMLInputElement>(id);

function drawFriends(): void {
  redraw(
    'friendsListContainer',
    html`${appState.friends.map(({ code, name, status, online, salonName }) => {
      const isAccepted = status === 'accepted';
      return html`<li>
        <p>
          <span class="presence ${online && 'online'}" title="${online ? 'En ligne' : 'Hors ligne'}"></span>
          <b>${name}</b> <code>(${code})</code>
          <small>${isAccepted ? `Ami accepté • Salon : ${salonName}` : 'Demande envoyée (en attente)'}</small>
        </p>
        <div class="cluster">
          ${isAccepted && html`<button type="button" class="btn small friend-visit-btn" data-friend-code="${code}">👁️ Visiter Salon</button>`}
          <button type="button" class="btn small friend-remove-btn" data-friend-code="${code}">${isAccepted ? 'Retirer' : 'Annuler'}</button>
        </div>
      </li>`;
    })}`,
  );
}

function drawCatalogue(): void {
  redraw(
    'catalogueItemsContainer',
    html`${SALON_THEMES.map(
      ({ id, name, cssClass, owned, price }) => html`<li class="salon-row">
        <span class="salon-sample ${cssClass}"></span>
        <p><b>${name}</b> <small>${owned ? '✓ Possédé dans ta collection' : `Prix Google Play : ${price}`}</small></p>
        <div class="cluster">
          <button type="button" class="btn small cat-preview-btn" data-theme-id="${id}">👁️ Essayer</button>
          ${!owned && html`<button type="button" class="btn small cat-buy-btn" data-theme-id="${id}">🛒 Acheter</button>`}
        </div>
      </li>`,
    )}`,
  );
}

export function renderLobbyAndSocial(): void {
  renderLobby();
  drawFriends();
  drawCatalogue();
}

function takeName(pseudo: string): void {
  profile.pseudo = pseudo;
  const human = appState.match.players.find(({ isHuman }) => isHuman);
  if (human) human.name = pseudo;
  renderLudoStyleSimulator();
}

function saveProfile(): void {
  takeName(field('inpProfilePseudo').value.trim() || GUEST);
  profile.bio = field('inpProfileBio').value.trim();
  saveOfflineState();
  renderAll();
  setPimloSpeech('Profil mis à jour sans perte d’amis, de collection ni de statistiques.');
}

function showAccount(text: string, isPermanent: boolean): void {
  profile.isPermanentAccount = isPermanent;
  write('accountTypeBadge', text);
  byId('accountTypeBadge').className = `pill ${isPermanent ? 'good' : 'warn'}`;
}

function attachAccount(): void {
  const email = field('inpAccountEmail').value.trim();
  if (!email) {
    setPimloSpeech('Renseigne une adresse e-mail ou un identifiant pour rattacher ton profil invité.');
    return;
  }
  profile.email = email;
  showAccount('✓ Compte Permanent Synchronisé', true);
  saveOfflineState();
  setPimloSpeech(
    'Profil invité rattaché au compte permanent avec succès ! Tes données et ta collection ont été conservées sans doublon.',
  );
}

const exportData = () =>
  openModal(
    '📥 Export des Données Personnelles (RGPD)',
    `Copie de tes données générée : Identifiant permanent, Pseudo (${profile.pseudo}), Code Ami (${profile.friendCode}), Statistiques (${profile.stats.games} parties) et droits du catalogue.`,
    [{ label: 'Fermer', className: 'success', onClick: closeModal }],
  );

/** The salons that everybody has. */
const GIVEN = new Set(SALON_THEMES.filter(({ owned }) => owned));

/** What the page holds of somebody goes with the account, the stored snapshot too. */
function deleteAccount(): void {
  closeModal();
  forgetTalk();
  takeName(GUEST);
  const recoveryCode = newRecoveryCode();
  Object.assign(profile, { bio: '', email: '', recoveryCode, stats: { games: 0, wins: 0, rounds: 0 } });
  write('myRecoveryCodeText', recoveryCode);
  for (const theme of SALON_THEMES) theme.owned = GIVEN.has(theme);
  appState.friends = [];
  for (const id of ['inpProfileBio', 'inpAccountEmail', 'inpAccountPassword']) field(id).value = '';
  field('inpProfilePseudo').value = GUEST;
  show(byId('friendSalonVisitBanner'), false);
  showAccount('Profil Invité Réinitialisé', false);
  try {
    localStorage.removeItem(SNAPSHOT);
  } catch {
    // Where nothing may be stored, nothing is.
  }
  updateStatsUI();
  renderAll();
  setPimloSpeech('Compte supprimé avec confirmation. Tu es repassé sur un profil invité local neuf.');
}

const askDeletion = () =>
  openModal(
    '🗑️ Suppression du Compte avec Confirmation',
    'Conformément aux exigences RGPD et Google Play, la suppression du compte effacera ton profil, ta liste d’amis et tes sauvegardes serveur. Cette action est irréversible.',
    [
      { label: 'Confirmer la suppression du compte', className: 'danger', onClick: deleteAccount },
      { label: 'Annuler', onClick: closeModal },
    ],
  );

function addFriend(): void {
  const code = field('inpFriendCode').value.trim().toUpperCase();
  if (code.length !== 8) {
    setPimloSpeech(
      'Le code ami doit comporter exactement 8 caractères (distinct du code de table à 6 caractères).',
    );
    return;
  }
  const friend: Friend = {
    code,
    name: `Joueur_${code.slice(0, 3)}`,
    status: 'pending_sent',
    online: false,
    salonName: 'Salon Standard',
  };
  appState.friends.push(friend);
  field('inpFriendCode').value = '';
  drawFriends();
  setPimloSpeech(`Demande d’ami envoyée au code ${code} !`);
}

function visitSalon(code: string): void {
  const friend = appState.friends.find((one) => one.code === code);
  if (!friend) return;
  write(
    'friendSalonVisitTitle',
    `🏛️ Visite du salon de ${friend.name} : « ${friend.salonName} » (Lecture seule)`,
  );
  const banner = byId('friendSalonVisitBanner');
  show(banner, true);
  banner.scrollIntoView({ block: 'nearest' });
}

const themeOf = ({ dataset }: HTMLElement): SalonTheme =>
  SALON_THEMES.find(({ id }) => id === dataset.themeId)!;

function tryOn({ cssClass, name }: SalonTheme): void {
  dressTable(cssClass, true);
  setPimloSpeech(
    `Prévisualisation gratuite de « ${name} » activée : conformément au cahier des charges, l’essai n’accorde pas la propriété permanente.`,
  );
  switchTab('game');
}

const askPurchase = (theme: SalonTheme) =>
  openModal(
    '🛒 Confirmation d’Achat Google Play Billing',
    `Confirmer l’achat vérifié de « ${theme.name} » (${theme.price}) ? Cet élément cosmétique sera rattaché à ta collection permanente sans donner aucun avantage en jeu.`,
    [
      {
        label: `Confirmer et débloquer (${theme.price})`,
        className: 'success',
        onClick() {
          closeModal();
          theme.owned = true;
          drawCatalogue();
          setPimloSpeech(`Achat vérifié ! « ${theme.name} » est désormais débloqué dans ta collection.`);
        },
      },
      { label: 'Annuler', onClick: closeModal },
    ],
  );

export function wireSocial(): void {
  onClick('btnSaveProfile', saveProfile);
  onSubmit('accountForm', attachAccount);
  onClick('btnExportGdpr', exportData);
  onClick('btnDeleteAccountModal', askDeletion);
  onSubmit('friendAddForm', addFriend);
  onRowClick('friendsListContainer', '.friend-visit-btn', ({ dataset }) => visitSalon(dataset.friendCode!));
  onRowClick('friendsListContainer', '.friend-remove-btn', ({ dataset }) => {
    appState.friends = appState.friends.filter(({ code }) => code !== dataset.friendCode);
    drawFriends();
  });
  onClick('btnCloseFriendVisit', () => show(byId('friendSalonVisitBanner'), false));
  onRowClick('catalogueItemsContainer', '.cat-preview-btn', (button) => tryOn(themeOf(button)));
  onRowClick('catalogueItemsContainer', '.cat-buy-btn', (button) => askPurchase(themeOf(button)));
  onClick('btnRestorePurchases', () =>
    setPimloSpeech(
      'Vérification Google Play Billing effectuée : tous tes droits d’achat ont été restaurés sur cet appareil.',
    ),
  );
}
