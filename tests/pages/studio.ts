/*
 * Plays the host of a studio page that runs in a frame, and talks with it through messages. The
 * listener stands before the last line gives the frame its address, so the first "ready" can't be
 * missed. That message is answered with the visible area and then the configuration, and each seat
 * layout that comes back replaces the labels on the table.
 */
import type {
  SeatLayout,
  StudioAction,
  StudioConfiguration,
  StudioMessage,
} from '../../shared/protocol/studio';

// Plays the application: shows the table that the address names (?collection=…&theme=…&players=…, or any other field of
// the configuration as JSON), puts a label at every seat and keeps what the frame says.

const frame = document.querySelector('iframe')!;
const table = document.getElementById('table')!;
const query = Object.fromEntries(new URLSearchParams(location.search));
const { collection = 'signature', theme = 'casino', players = '0', ...fields } = query;
const playerIds = Array.from({ length: Number(players) }, (_, index) => `Joueur ${index + 1}`);

const said: StudioMessage[] = [];
let requestId = 0;

const tell = (message: StudioAction) =>
  frame.contentWindow!.postMessage({ source: 'korvane-app', ...message }, location.origin);

function nameArea(): void {
  const { x, y, width, height } = table.getBoundingClientRect();
  tell({ action: 'viewport', viewport: { x, y, width, height } });
}

function configure(changes: Partial<StudioConfiguration> = {}): void {
  // Every further field must be valid JSON, so text needs its quotes in the address.
  const wanted = Object.entries(fields).map(([key, value]) => [key, JSON.parse(value)]);
  // What comes later wins: the address over the defaults, and the changes of this call over both.
  tell({
    action: 'configure',
    requestId: ++requestId,
    theme: theme as StudioConfiguration['theme'],
    mode: playerIds.length ? 'game' : 'preview',
    playerIds,
    ...Object.fromEntries(wanted),
    ...changes,
  });
}

function showLabels({ positions, labelWidth }: SeatLayout): void {
  table.replaceChildren(
    ...positions.map(({ playerId, x, y }) => {
      const label = document.createElement('span');
      label.textContent = playerId;
      // Positions are fractions of the table: an x of 0.25 becomes 25%.
      label.style.cssText = `left: ${x * 100}%; top: ${y * 100}%; width: ${labelWidth}px`;
      return label;
    }),
  );
}

addEventListener('message', ({ source, data }: MessageEvent<StudioMessage>) => {
  if (source !== frame.contentWindow) return;
  said.push(data);
  if (data.type === 'ready') {
    nameArea();
    configure();
  }
  if (data.type === 'seat-layout') showLabels(data);
});
addEventListener('resize', nameArea);

Object.assign(window, { said, tell, configure });
frame.src = `/studios/${collection}.html?theme=${theme}`;
