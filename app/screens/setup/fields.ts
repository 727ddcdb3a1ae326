/*
 * Turns what is typed or chosen about the next game into shared state, then brings the screen up
 * to date. Loading the module registers the handlers, and each of them makes its edit inside
 * `change`. Places and rules then go through `updateCapacity`, which refreshes the bank in place,
 * while robot edits touch `setup.botProfiles` alone.
 */
import { type BotProfile, createBotRoster } from '../../../shared/bots';
import { type Difficulty, normalizeRules } from '../../../shared/game';
import { type Field, registerFields } from '../../core/actions';
import { feedback } from '../../core/feedback';
import { hub } from '../../core/hub';
import { change } from '../../core/persist';
import { type Setup, state } from '../../core/state';
import { botAvatar } from '../../kit';
import { element } from '../../kit/fill';
import { updateCapacity } from './capacity';

/** The fields that describe the next game: its places, its rules and its robots. */
registerFields({
  input: changeSetup,
  rule: changeRule,
  botAvatar: changeEmblem,
  botName: {
    input(slot, { value }) {
      changeRobot(Number(slot), { name: value });
    },
  },
});

function changeSetup(name: string, { value }: Field): void {
  change(({ rules, setup }) => {
    if (name === 'cards') rules.cardsPerPlayer = Number(value);
    else if (name === 'difficulty') setup.difficulty = value as Difficulty;
    else if (name === 'players' || name === 'decks') setup[name satisfies keyof Setup] = Number(value);
  });
  updateCapacity();
  // One row of the robots' list for each seat.
  if (name === 'players' && state.page.route === 'setup') hub.render();
}

function changeRule(rule: string, field: Field): void {
  const value =
    field instanceof HTMLInputElement && field.type === 'checkbox' ? field.checked : Number(field.value);
  // The whole set is normalized after the merge, not just the rule that changed.
  change((shared) => (shared.rules = normalizeRules({ ...shared.rules, [rule]: value })));
  updateCapacity();
  feedback('tap');
}

const changeRobot = (slot: number, profile: BotProfile) =>
  change(({ setup }) => {
    const profiles = [...setup.botProfiles];
    // A slot that holds null or nothing spreads to an empty object, so a robot's first edit works
    // too.
    profiles[slot] = { ...profiles[slot], ...profile };
    setup.botProfiles = profiles;
  });

function changeEmblem(slot: string, field: Field): void {
  const index = Number(slot);
  changeRobot(index, { avatar: field.value });
  // A roster of index + 1 robots is just long enough: slot 2 builds three and takes the last.
  const robot = createBotRoster(index + 1, state.setup.botProfiles)[index];
  if (robot) emblemBeside(field)?.replaceWith(element(botAvatar(robot)));
}

/**
 * Climbs from the field until an ancestor contains an emblem, and gives null at the top.
 */
function emblemBeside({ parentElement: row }: Element): Element | null {
  return row && (row.querySelector('.robot-emblem') ?? emblemBeside(row));
}
