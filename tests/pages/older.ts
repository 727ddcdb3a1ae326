/*
 * Starts the application and then puts a render and a navigate of its own into the hub, so that
 * the application's code draws the screen and frame picked by the address. This lasts until the
 * first navigation away; from then on isLeft hands drawing back to the application's own render.
 * At the table a new game is dealt, and the cards' places are taken before and after a drawing to
 * let them fly.
 */
import { setRoute } from '../../app/core/whereabouts';
import { html, type Markup } from '../../shared/markup';

// The application itself, opened on a screen or with tools that it no longer leads to: ?screen=legacyHome, and with
// &shell=clubShell in another frame. Their buttons work, and lead to the application's own screens.

const query = new URLSearchParams(location.search);
const marker = { schema: 1, phase: 'complete', choice: '', origin: 'new', at: Date.now() };
// Has to be written before main is loaded. That is why the modules below come by dynamic import:
// static ones would run ahead of this line.
localStorage.setItem('korvane.onboarding.v1', JSON.stringify(marker));

await import('../../app/main');
const { hub, installHub } = await import('../../app/core/hub');
const { state } = await import('../../app/core/state');
const { theme } = await import('../../app/core/theme');
const { gameView } = await import('../../app/core/game-view');
const { header } = await import('../../app/kit');
const { fill } = await import('../../app/kit/fill');
const { rememberFocus, restoreFocus } = await import('../../app/kit/focus');
const { queueBot } = await import('../../app/play/robots');
const { dealNewGame } = await import('../../app/play/start');
const { settleTable } = await import('../../app/table/place/settle');
const { syncExactStudio } = await import('../../app/salon/door');
const { ludoShell } = await import('../../app/shell/frame');
const { screenOf } = await import('../../app/shell/routes');
const older = await import('../../older/screens');

type Screen = [route: string, draw: () => Markup];
const SCREENS: Record<string, Screen> = {
  clubHome: ['elsewhere', () => screenOf('elsewhere')()],
  salonScreen: ['salon', older.salonScreen],
  collectionScreen: ['shop', older.collectionScreen],
  legacyHome: ['home', older.legacyHome],
  shop: ['shop', () => older.shop()],
  universe: ['salon', () => older.shop(true)],
  profile: ['profile', older.profile],
  furnish: [
    'home',
    () =>
      html`<div class="stack">${header('Mon salon')}<div class="screen-grid">${older.roomPreview()}<div class="stack">${older.roomEditorControls()}${older.salonStudio()}</div></div></div>`,
  ],
  online: ['online', older.roomEntry],
  table: ['game', () => screenOf('game')()],
  companion: ['home', () => older.companion('Une carte spéciale ? Un doute ?')],
};
const SHELLS: Record<string, (content: Markup) => Markup> = {
  ludoShell,
  clubShell: older.shell,
  legacyShell: older.legacyShell,
};

/**
 * A name that is not in the table gives undefined, and taking it apart stops the page with an
 * error.
 */
const [route, draw] = SCREENS[query.get('screen') ?? 'legacyHome']!;
const shell = SHELLS[query.get('shell') ?? 'ludoShell']!;
/** Pieces are moved in the room that the page draws itself. */
const show3d =
  draw === SCREENS.furnish![1] ? (await import('../../older/room3d/room-3d')).syncRoom3D : syncExactStudio;
/** At the table the cards fly as they did at first. */
const flights = route === 'game' ? await import('../../older/flights/animate') : undefined;
/**
 * Taken out before installHub replaces them. Read later, hub.render would be the one below, and it
 * would call itself without end.
 */
const { render, navigate } = hub;
const app = document.getElementById('app')!;
let isLeft = false;

installHub({
  render() {
    if (isLeft) return render();
    theme();
    // Asked before fill, while an empty app still tells the first drawing from a later one. On
    // later ones the entrance class is removed, so the screen does not fade in again.
    const isRedrawn = Boolean(app.firstElementChild);
    const focus = rememberFocus(app);
    const before = flights?.captureCardFrame();
    fill(app, shell(draw()));
    if (isRedrawn) app.querySelector('.fade-enter')?.classList.remove('fade-enter');
    restoreFocus(app, focus);
    // Away from the table there are no flights and so no earlier frame; drawing ends with the
    // room's own update. At the table the steps below run instead.
    if (!before) return void show3d();
    settleTable();
    flights!.animateCardFrame(gameView(), before);
    queueBot();
  },
  navigate(to, options) {
    // A call for the game while at the table means a fresh drawing here; passing it on would open
    // the application's own table.
    if (to === 'game' && flights) return void hub.render();
    isLeft = true;
    return navigate(to, options);
  },
});
setRoute(route);
if (flights) dealNewGame();
else hub.render();
Object.assign(window, { state, hub });
