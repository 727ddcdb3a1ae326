/*
 * Shows which salon the table will use and lets its players settle it together: members propose
 * their own, the host picks one. The markup carries `data-decor-action` and `data-decor-preview`,
 * which the controls registered at the end lead to `run` and `preview`. `run` sends one message at
 * a time under the shared flag `isBusy`, toasts the answer and renders. `preview` puts a proposal
 * into `state.online.visitingSalon`, and `roomSalonPreviewTools` checks for such a visit whether
 * the proposal can still be chosen.
 */
import type { Room, SalonProposal } from '../../../shared/protocol/room';
import { registerControls } from '../../core/actions';
import { emit } from '../../core/events';
import { hub } from '../../core/hub';
import { ownSalon } from '../../core/rights';
import { roomMessage } from '../../core/room-message';
import { currentIdentity } from '../../core/server';
import { type SalonVisit, state } from '../../core/state';
import { roomAsset } from '../../core/theme';
import { toast } from '../../core/toast';
import { html, icon, iconButton, type Markup } from '../../kit';
import { disclosure } from '../../kit/disclosure';
import { resting } from '../../kit/resting';
import { tableName } from '../../library/table-name';
import './decor.css';

/** One message at a time; the panel rests meanwhile. */
let isBusy = false;

/** The salon that the table will use, and how its players choose it together. */
export function roomDecorPanel(): Markup | undefined {
  const { room } = state.online;
  if (!room?.decor) return undefined;
  const { selected, locked } = room.decor;
  return disclosure(
    'room-decor',
    'Salon de la partie',
    `Chez ${selected.ownerName} · ${nameOf(selected)}`,
    html`${chosen(selected, room)}<p class="muted">${
      locked
        ? 'Ce salon est conservé pendant toutes les manches.'
        : 'L’hôte choisit le salon, partagé par tous au lancement.'
    }</p>${!locked && choice(room)}`,
  );
}

const nameOf = ({ salon }: SalonProposal) => tableName(salon.table) ?? 'Table Korvane';

function chosen(proposal: SalonProposal, { hostId }: Room): Markup {
  const { ownerId, ownerName, salon } = proposal;
  return html`<div class="chosen-salon"><img src="${roomAsset(salon)}" alt="" width="72" height="54"><p><b>Chez ${ownerName}</b><small>${nameOf(proposal)}${ownerId === hostId && ' · hôte'}</small></p>${previewButton(proposal)}</div>`;
}

const previewButton = ({ ownerName, revision }: SalonProposal) =>
  iconButton(`Voir en 3D le salon de ${ownerName}`, 'eye', html`data-decor-preview="${revision}"`);

function choice(room: Room): Markup {
  const { proposals } = room.decor!;
  const me = currentIdentity();
  const isHost = room.hostId === me;
  const isProposed = proposals.some(({ ownerId }) => ownerId === me);
  const mine = isProposed ? 'Actualiser ma proposition' : 'Proposer mon salon';
  return html`<div class="cluster"><button type="button" class="btn" ${control('propose')}>${icon(
    isHost || isProposed ? 'refresh' : 'home',
  )}${isHost ? 'Actualiser mon salon' : mine}</button>${
    !isHost && isProposed && iconButton('Retirer ma proposition de salon', 'close', control('withdraw'))
  }</div>${
    proposals.length > 1
      ? disclosure(
          `room-salons-${room.code}`,
          'Salons proposés',
          `${proposals.length}`,
          html`<ul class="rows">${proposals.map((proposal) => proposalRow(proposal, room))}</ul>`,
        )
      : html`<p class="muted">Les participants peuvent proposer leur propre salon.</p>`
  }`;
}

const control = (action: string) => html`data-decor-action="${action}"${isBusy && html` disabled`}`;

function proposalRow(proposal: SalonProposal, { decor, hostId }: Room): Markup {
  const { ownerId, ownerName, revision } = proposal;
  const { selected } = decor!;
  // The revision decides, not the owner. If the table uses r1 of somebody whose row now holds r2,
  // that row is not marked as chosen but as a new proposal.
  const isChosen = revision === selected.revision;
  let standing = 'Proposition';
  // Asked first, so the host's row keeps this label even when it is the chosen one; the word
  // 'Retenu' beside it still tells that.
  if (ownerId === hostId) standing = 'Salon de l’hôte';
  else if (isChosen) standing = 'Choisi pour la partie';
  else if (ownerId === selected.ownerId) standing = 'Nouvelle proposition';
  return html`<li class="salon-proposal"><p><b>${ownerName}</b><small>${standing}</small></p>${previewButton(proposal)}${
    hostId === currentIdentity()
      ? chooseButton(ownerId, revision, isChosen)
      : isChosen && html`<small>Retenu</small>`
  }</li>`;
}

const chooseButton = (ownerId: string, revision: string, isChosen: boolean) =>
  html`<button type="button" class="btn small" data-decor-action="choose" data-owner="${ownerId}" data-revision="${revision}"${
    (isChosen || isBusy) && html` disabled`
  }>${icon('check')}${isChosen ? 'Retenu' : 'Choisir'}</button>`;

/** Leads to the visit of a proposal, before anybody has to choose it. */
function preview(revision: string): void {
  const { room } = state.online;
  const { selected, proposals } = room!.decor!;
  // The chosen salon is searched too, because it may be an older revision that the list no longer
  // holds.
  const proposal = [selected, ...proposals].find((other) => other.revision === revision);
  if (!proposal) return;
  const { ownerId: id, ownerName: name, salon } = proposal;
  const owner = { id, name };
  // The visit gets its own copy of the salon, along with the revision and the room code, so a
  // later change to the room's record can't alter what is being looked at.
  state.online.visitingSalon = {
    source: 'room',
    roomCode: room!.code,
    owner,
    salon: structuredClone(salon),
    revision,
  };
  emit('korvane-preview-room-salon');
}

/** What can be done about the proposal that is being visited. */
export function roomSalonPreviewTools({ roomCode, owner, revision }: SalonVisit): Markup {
  const { room } = state.online;
  const back = html`<button type="button" class="btn link" data-route="online">${icon('back')}Revenir à la table</button>`;
  // Choosing is for the host of the room, and only until a game is there; everybody else gets just
  // the way back.
  if (!room || room.hostId !== currentIdentity() || room.game) return back;
  // A visit may outlast its room. Comparing the codes keeps the proposals of another room out of
  // it.
  const proposals = room.code === roomCode ? (room.decor?.proposals ?? []) : [];
  // Owner and revision both have to match. When the owner has sent a newer salon since, nothing is
  // found, and the text asks for a return to the table instead of offering a choice.
  const proposal = proposals.find((other) => other.ownerId === owner.id && other.revision === revision);
  return html`${back}${
    proposal
      ? chooseButton(owner.id, proposal.revision, proposal.revision === room.decor!.selected.revision)
      : html`<p role="status">Cette proposition a changé. Revenez à la table pour l’actualiser.</p>`
  }`;
}

/** What each control asks of the room; the answer is what the player reads afterwards. */
const ACTIONS: Record<string, (control: HTMLElement) => Promise<string>> = {
  async propose() {
    const { hostId } = await roomMessage({ type: 'proposeSalon', salon: ownSalon() });
    return hostId === currentIdentity() ? 'Votre salon est actualisé.' : 'Votre salon est proposé à l’hôte.';
  },
  async withdraw() {
    await roomMessage({ type: 'withdrawSalon' });
    return 'Votre proposition est retirée.';
  },
  async choose({ dataset }) {
    await roomMessage({ type: 'chooseSalon', ownerId: dataset.owner!, revision: dataset.revision! });
    // The same button stands in the list of proposals and in the visit; only from the visit is
    // there a way to return.
    if (state.page.route === 'visit') emit('korvane-return-room-salon');
    return 'Le salon choisi sera utilisé par toute la table.';
  },
};

async function run(action: string, control: HTMLElement): Promise<void> {
  // The guard also stops a press that arrives before a redraw has disabled the buttons.
  if (isBusy || !state.online.room) return;
  isBusy = true;
  try {
    await resting(control, async () => toast(await ACTIONS[action]!(control)));
  } finally {
    // Cleared before the render, otherwise the buttons would be drawn disabled and stay so until
    // the next one.
    isBusy = false;
    hub.render();
  }
}

registerControls({ decorAction: run, decorPreview: preview });
