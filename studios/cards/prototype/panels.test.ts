// @vitest-environment happy-dom
import { readFileSync } from 'node:fs';
import { beforeAll, expect, test, vi } from 'vitest';
import { position } from './fixtures';
import { wireLobby } from './lobby';
import { byId, fill } from './page';
import { renderLobbyAndSocial } from './social';
import { appState, type Player } from './state';
import { renderGameTable } from './table';
import { gameTab } from './tabs/game';
import { lobbyTab } from './tabs/lobby';
import { socialTab } from './tabs/social';
import { wireTalk } from './talk';

// The views are filled before anything is wired, since `byId` throws for an element that isn't
// there yet. The timers are faked first, so that whatever the wiring starts obeys
// `advanceTimersByTime`. This runs once: the tests share one page and one `appState`, and what a
// test changes stays changed for those after it.
beforeAll(() => {
  vi.useFakeTimers();
  const page = readFileSync('studios/cards/original-prototype.html', 'utf8');
  document.body.innerHTML = page.slice(page.indexOf('<body>') + 6, page.indexOf('</body>'));
  fill('view-game', gameTab);
  fill('view-lobby', lobbyTab);
  fill('view-social', socialTab);
  wireTalk();
  wireLobby();
});

const press = (id: string) => byId(id).click();
const text = (id: string) => byId(id).textContent;
/**
 * Setting `value` from code fires no event, so one is sent by hand. It doesn't bubble, which means
 * that only listeners reached on the field itself are sure to hear it.
 */
const enter = (id: string, value: number | string, event = 'change') => {
  byId<HTMLInputElement>(id).value = String(value);
  byId(id).dispatchEvent(new Event(event));
};

// The verdicts fit 54 cards a pack, less players times cards, less one more: 54 − 16 − 1 = 37, 54
// − 55 − 1 = −2, and 216 − 200 − 1 = 15 for four packs.
test.each([
  [1, 4, 4, '✓ Banque de départ valide : 37 cartes'],
  [1, 10, 5, '⚠ Réserve faible signalée : 3 carte(s) dans la banque'],
  [1, 11, 5, '✗ Configuration refusée : Banque insuffisante (-2 carte)'],
  [2, 11, 5, '✓ Banque de départ valide : 52 cartes'],
  [4, 20, 10, '⚠ Réserve faible signalée : 15 carte(s) dans la banque'],
])('%i packs for %i players with %i cards: %s', (packs, players, cards, verdict) => {
  enter('rngCfgDecks', packs, 'input');
  enter('rngCfgPlayers', players, 'input');
  enter('rngCfgCardsPerPlayer', cards, 'input');
  expect(text('bankCalcResultTitle')).toBe(verdict);
  // A low reserve only warns: the button is disabled by a refusal alone.
  expect(byId<HTMLButtonElement>('btnApplyRulesAndLaunch').disabled).toBe(verdict.startsWith('✗'));
});

// Too much is cut to the upper bound (9 becomes 8, 13 becomes 12) and −3 rises to 1, but 0 and an
// empty field give 2 and 4 and not the lowest value.
test.each([
  ['numPenalty7', 'penalty7', { '0': 2, '9': 8, '-3': 1, '5': 5 }],
  ['numPenaltyJoker', 'penaltyJoker', { '': 4, '13': 12 }],
] as const)('%s holds whatever is typed within its bounds', (field, rule, cases) => {
  // `Object.entries` puts whole-number keys first, so 0, 5 and 9 are typed before −3; no case may
  // count on the order in which it is written.
  for (const [typed, kept] of Object.entries(cases)) {
    enter(field, typed);
    expect(appState.rules[rule], typed).toBe(kept);
  }
});

test('the table wears the salon that its host has chosen, and his own when a proposal is withdrawn', () => {
  renderLobbyAndSocial();
  const surface = byId('tableSalonSurface');
  // Looks the row up afresh on each call, because a click may have had the list drawn again. A
  // missing row throws; a row without the button gives null, which the last check relies on.
  const proposal = (author: string, action: string) =>
    [...byId('salonProposalsContainer').children]
      .find((row) => row.textContent!.includes(author))!
      .querySelector<HTMLElement>(`.salon-${action}-btn`);
  proposal('Amina', 'select')!.click();
  expect(appState.selectedSalonName).toBe('Bleu Nuit Impérial (Copie validée)');
  // Lucas's proposal isn't the chosen one, so withdrawing it must leave the table as it is. Only
  // withdrawing Amina's, which is chosen, brings back the host's own.
  proposal('Lucas', 'withdraw')!.click();
  expect(surface.className).toContain('salon-royal');
  proposal('Amina', 'withdraw')!.click();
  expect(appState.selectedSalonName).toBe('Émeraude Royal (Hôte rétabli)');
  expect(surface.className).toContain('salon-emerald');
  expect(proposal('Hôte', 'withdraw')).toBeNull();
});

test('only who has emptied the hand is congratulated', () => {
  const shown = (status: Player['status']) => {
    // The status is set after the position is built and before the table is drawn, so it alone
    // tells the two cases apart.
    position({ hands: ['…', '5♥', '6♥'], reference: '5♥' })[0]!.status = status;
    renderGameTable();
    return [text('humanStatusBadge'), text('humanHandContainer')].join(' ');
  };
  expect(shown('ZOBRA')).toContain('Tu as vidé ta main');
  // Compared as a whole and not with `toContain`, so that a stray congratulation would fail.
  expect(shown('ELIMINATED')).toBe('❌ Éliminé ❌ Tu es éliminé de ce tournoi.');
});

test('a recorded message ends by itself, and is never longer or shorter than it says', () => {
  const sent = () => appState.chatMessages.at(-1)!.text;
  // Without a recording the message counts as 4 s; one sent as soon as it is begun counts as 2 s.
  press('btnVoiceRecDirectSend');
  expect(sent()).toContain('(4s / 45s max)');
  press('btnVoiceRecStartStop');
  press('btnVoiceRecDirectSend');
  expect(sent()).toContain('(2s / 45s max)');
  press('btnVoiceRecStartStop');
  // A minute goes by, yet the recording stops at its limit of 45 s.
  vi.advanceTimersByTime(60_000);
  expect(text('voiceRecTimerText')).toBe('Audio prêt (45s / 45s)');
  press('btnVoiceRecDirectSend');
  expect(sent()).toContain('(45s / 45s max)');

  press('btnVoiceRecStartStop');
  // Forbidding voice notes ends the recording under way. Sending afterwards leaves the message of
  // 45 s as the last one.
  press('chkHostAllowVoiceNotes');
  vi.advanceTimersByTime(5000);
  expect(text('voiceRecTimerText')).toBe('Vocal interdit par l’hôte');
  press('btnVoiceRecDirectSend');
  expect(sent()).toContain('(45s / 45s max)');
});

test('a microphone is opened by its own button alone', () => {
  const closing = ['btnSimulateBackground', 'chkHostAllowLiveVoice', 'btnHostLockAllMics'];
  // Each round begins by opening the microphone, so the round before must leave it closed but
  // allowed. That is why the two host controls are pressed a second time.
  for (const control of closing) {
    press('btnToggleMic');
    expect(appState.voice.micOpen).toBe(true);
    press('btnToggleSpeaker');
    expect(appState.voice.micOpen).toBe(true);
    press(control);
    expect(appState.voice.micOpen).toBe(false);
    // Allowed again, it stays closed.
    if (control !== 'btnSimulateBackground') press(control);
    expect(appState.voice.micOpen).toBe(false);
  }
});

test('reactions keep their distance; refused ones don’t make anybody wait longer', () => {
  const react = () => document.querySelector<HTMLElement>('.reaction-btn')!.click();
  react();
  // The second press comes 500 ms after the first and is refused; the third comes at 900 ms and is
  // accepted. Had the refusal restarted the wait, only 400 ms would have counted and one reaction
  // would be floating instead of two.
  vi.advanceTimersByTime(500);
  react();
  expect(text('reactionCooldownLabel')).toBe('⏳ Anti-spam : patiente 1s');
  vi.advanceTimersByTime(400);
  react();
  expect(document.querySelectorAll('.floating-reaction')).toHaveLength(2);
  vi.advanceTimersByTime(2200);
  expect(document.querySelectorAll('.floating-reaction')).toHaveLength(0);
});
