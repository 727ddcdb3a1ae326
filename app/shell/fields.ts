/*
 * Turns change and input events into writes to the shared state. Two tables map data attributes to
 * handlers, and one reader looks up the attributes of the event's target in them. Most handlers
 * write state first and save it, then refresh what depends on it: a line of text, an emblem, the
 * bank or the whole page. Settings of an online room go out as requests instead of being written
 * here.
 */
import { type BotProfile, createBotRoster } from '../../shared/bots';
import { type Difficulty, normalizeRules } from '../../shared/game';
import type { BotPace } from '../../shared/protocol/room';
import type { Settings } from '../../shared/protocol/settings';
import { feedback } from '../core/feedback';
import { gameView } from '../core/game-view';
import { hub } from '../core/hub';
import { persist } from '../core/persist';
import { roomMessage } from '../core/room-message';
import { type Setup, state } from '../core/state';
import { theme } from '../core/theme';
import { toast } from '../core/toast';
import { element } from '../kit/fill';
import { botAvatar } from '../kit/index';
import { changeRoomCards, changeRoomDecks, configureRoom } from '../online/room/configure';
import { updateCapacity } from '../play/capacity';
import { queueBot } from '../play/robots';
import { pending } from './busy';

type Field = HTMLInputElement | HTMLSelectElement;
/**
 * Keys are in dataset spelling, so data-bot-name is found as botName. The attribute's value
 * arrives as the name, the field itself as the second argument.
 */
type Bindings = Record<string, (name: string, field: Field) => void>;

/** What a field writes once its value is chosen, by the data attribute that binds it. */
const CHANGES: Bindings = {
  watchPlayer: (_, { value }) => watchHand(value),
  pace(_, { value }) {
    state.settings.botPace = value as BotPace;
    persist();
    queueBot();
  },
  botAvatar: changeEmblem,
  audio: persist,
  roomDifficulty: (_, { value }) =>
    configureRoom('Mise à jour du niveau…', { type: 'difficulty', difficulty: value as Difficulty }),
  roomPace: (_, { value }) =>
    configureRoom('Mise à jour du rythme…', { type: 'pace', pace: value as BotPace }),
  roomCards: (_, { value }) => changeRoomCards(Number(value)),
  roomDecks: (_, { value }) => changeRoomDecks(Number(value)),
  input: changeSetup,
  rule: changeRule,
  setting: changeSetting,
  animationSpeed(_, { value }) {
    state.settings.animationSpeed = value as Settings['animationSpeed'];
    persist();
  },
};

/** What a field writes while it is still being used. */
const INPUTS: Bindings = {
  botName(slot, { value }) {
    changeRobot(Number(slot), { name: value });
    persist();
  },
  // A slider at 35 stores 0.35 and shows "35 %". The state follows the drag; saving waits for the
  // change event, which the other table binds to persist.
  audio(setting, { value, labels }) {
    Object.assign(state.settings, { [setting]: Number(value) / 100 });
    const output = labels?.[0]?.querySelector('.range-value');
    if (output) output.textContent = `${value} %`;
    theme();
  },
};

const reader =
  (bindings: Bindings) =>
  ({ target }: Event): void => {
    if (!(target instanceof HTMLInputElement || target instanceof HTMLSelectElement)) return;
    for (const [attribute, name] of Object.entries(target.dataset)) {
      // A field may carry attributes that belong to others, so unknown ones are passed over.
      // Looking at own keys only keeps an attribute such as data-to-string from reaching a method
      // inherited from Object.
      if (Object.hasOwn(bindings, attribute)) bindings[attribute]!(name!, target);
    }
  };

export const onChange = reader(CHANGES);
export const onInput = reader(INPUTS);

const showError = ({ message }: Error) => toast(message, 'error');

/**
 * Online, the hand must come from the server before the page is drawn; offline, setting the target
 * is enough.
 */
function watchHand(targetId: string): void {
  if (!gameView()?.canWatchHands) return;
  if (state.mode === 'online') {
    pending('Chargement de la main…', () => roomMessage({ type: 'watchHand', targetId })).then(
      () => hub.render(),
      showError,
    );
    return;
  }
  state.watchTarget = targetId;
  hub.render();
}

/**
 * Merges into a copy of the list, so a new name keeps the chosen avatar and the former array stays
 * untouched. A slot without a profile starts from nothing.
 */
function changeRobot(slot: number, change: BotProfile): void {
  const { setup } = state;
  const profiles = [...setup.botProfiles];
  profiles[slot] = { ...profiles[slot], ...change };
  setup.botProfiles = profiles;
}

function changeEmblem(slot: string, field: Field): void {
  const index = Number(slot);
  changeRobot(index, { avatar: field.value });
  persist();
  // The roster is made just long enough: slot 2 asks for three robots and takes the last. Swapping
  // the emblem alone leaves the field in place.
  const robot = createBotRoster(index + 1, state.setup.botProfiles)[index];
  if (robot) emblemBeside(field)?.replaceWith(element(botAvatar(robot)));
}

/**
 * Climbs from parent to parent until one contains an emblem; null once there is no parent left.
 */
function emblemBeside({ parentElement: row }: Element): Element | null {
  return row && (row.querySelector('.robot-emblem') ?? emblemBeside(row));
}

function changeSetup(name: string, { value }: Field): void {
  const { rules, setup } = state;
  if (name === 'cards') state.rules = { ...rules, cardsPerPlayer: Number(value) };
  else if (name === 'difficulty') setup.difficulty = value as Difficulty;
  else if (name === 'players' || name === 'decks') setup[name satisfies keyof Setup] = Number(value);
  persist();
  updateCapacity();
  // One row of the robots' list for each seat.
  if (name === 'players' && state.route === 'setup') hub.render();
}

/**
 * A checkbox gives a boolean, other fields a number. The whole set is normalized again, since the
 * rules go through normalizeRules together.
 */
function changeRule(rule: string, field: Field): void {
  const value =
    field instanceof HTMLInputElement && field.type === 'checkbox' ? field.checked : Number(field.value);
  state.rules = normalizeRules({ ...state.rules, [rule]: value });
  persist();
  updateCapacity();
  feedback('tap');
}

/** Settings whose change is seen on more than the settings screen. */
const SEEN_EVERYWHERE = ['mascot', 'hints', 'voice', 'autoVoice', 'ambience'];

function changeSetting(setting: string, field: Field): void {
  const { checked } = field as HTMLInputElement;
  Object.assign(state.settings, { [setting]: checked });
  // Without this, a mascot switched on again later would come back already open.
  if (setting === 'mascot' && !checked) state.mascotOpen = false;
  persist();
  theme();
  feedback('tap');
  if (state.route === 'settings' || SEEN_EVERYWHERE.includes(setting)) hub.render();
}
