/*
 * Links the buttons, sliders, lists and drags of the page to `cards3dState` and to the 3D stage.
 * Input changes the state first. A new choice then goes through `rebuildCards3DStage`, while a
 * turn or tilt goes through `place`, which writes to the active item and moves the sliders without
 * a rebuild. The controls work from the start, but `stage` stays undefined until the container has
 * a width and both the library and the pictures have come, so each call on it is optional. From
 * then on one frame loop draws the cards.
 */
import { clamp } from '../../../shared/values';
import { preparePictures } from '../pictures';
import { SPECIAL_CARDS_3D } from '../specials';
import { radians } from './angles';
import { activeItem, renderCards3DSidebarGrids, syncCards3DSliders } from './card-panel';
import {
  type CardsViewMode,
  cards3dState,
  getActiveManipulatedItemId,
  restingItems,
  selectedCard,
  selectedTier,
} from './cards3d';
import { onDrag } from './drag';
import { byId, onClick, onRowClick, onSlide, setPimloSpeech, write } from './page';
import { playSynthSound } from './sound';
import { tellWithout3D } from './without-3d';

/** There once the 3D library has come, and never where it doesn't. */
let stage: typeof import('./card-stage') | undefined;

/** Turns, tilts or moves the active item by hand. */
function place(changes: Partial<ReturnType<typeof activeItem>>): void {
  Object.assign(activeItem(), changes);
  syncCards3DSliders();
}

function setAutoSpin(isOn: boolean): void {
  cards3dState.autoSpin = isOn;
  write('btnCardAutoSpin', `Auto-Spin: ${isOn ? 'ON' : 'OFF'}`);
}

function equipTier(): void {
  const { id, name, edgeColor, backBg } = selectedTier();
  cards3dState.equippedTierId = id;
  const pile = byId('btnDrawCard');
  pile.style.borderColor = edgeColor;
  pile.style.background = `linear-gradient(135deg, ${backBg}, #0F172A)`;
  playSynthSound('zobra');
  renderCards3DSidebarGrids();
  setPimloSpeech(`Modèle de paquet & cartes « ${name} » équipé sur la table de jeu !`);
}

/**
 * Before the stage has come this renews only the page's own parts, and `startCards` calls it again
 * once there are cards to build.
 */
function rebuildCards3DStage(): void {
  write('cards3dTierPill', selectedTier().name);
  stage?.buildCards(getActiveManipulatedItemId());
  renderCards3DSidebarGrids();
  syncCards3DSliders();
}

function select(changes: Partial<typeof cards3dState>): void {
  Object.assign(cards3dState, changes);
  playSynthSound('card');
  rebuildCards3DStage();
}

function wireCards(): void {
  const modes: Record<CardsViewMode, string> = {
    specials: 'btnCards3dModeSpecials',
    decks: 'btnCards3dModeDecks',
    tiers: 'btnCards3dModeTiers',
  };
  // Changes no more than the state and the pressed buttons. The caller has to rebuild afterwards,
  // so that a change of mode and of selection can share one rebuild.
  function setModeUI(mode: CardsViewMode): void {
    cards3dState.viewMode = mode;
    for (const [name, id] of Object.entries(modes)) byId(id).ariaPressed = String(name === mode);
  }
  for (const [mode, id] of Object.entries(modes) as [CardsViewMode, string][])
    onClick(id, () => {
      setModeUI(mode);
      rebuildCards3DStage();
    });

  onDrag(byId('cards3dCanvasWrapper'), {
    press(x, y) {
      cards3dState.isDragging = true;
      // Pressing stops the spin for good: `release` doesn't turn it on again.
      setAutoSpin(false);
      // In solo focus a press only begins a drag and never changes the selection. Elsewhere the
      // picked id is a card in the specials mode and a tier in the other two.
      const hit = cards3dState.soloFocus ? undefined : stage?.pickCardAtPointer(x, y);
      if (hit)
        select(cards3dState.viewMode === 'specials' ? { selectedCardId: hit } : { selectedTierId: hit });
    },
    move(dx, dy) {
      const { yaw, pitch } = activeItem();
      // A drag of 100 pixels to the right adds 1.8 radians of yaw. Yaw may grow without end, but
      // pitch stops at 1.1 radians, about 63°, either way.
      place({ yaw: yaw + 0.018 * dx, pitch: clamp(pitch + 0.012 * dy, -1.1, 1.1) });
    },
    release() {
      cards3dState.isDragging = false;
    },
  });

  onClick('btnCardFocusToggle', () => {
    cards3dState.soloFocus = !cards3dState.soloFocus;
    rebuildCards3DStage();
  });
  onClick('btnCardFlip180', () => {
    playSynthSound('card');
    place({ yaw: activeItem().yaw + Math.PI });
  });
  onSlide('rngCard3dYaw', (value) => {
    // Otherwise the frame loop would go on adding to the yaw that the slider has just set.
    setAutoSpin(false);
    place({ yaw: radians(value) });
  });
  onSlide('rngDeckFanOpen', (value) => {
    cards3dState.fanOpenPct = value;
    // Boxes need building anew for another opening. Cards are only spread, always reckoned from
    // `defaultX`, so repeated slides don't add up: 35 leaves them at rest, and 100 gives 1 + 0.35
    // × 65 / 100 = 1.2275 times the distance.
    if (cards3dState.viewMode === 'decks') rebuildCards3DStage();
    else
      for (const { id, defaultX } of SPECIAL_CARDS_3D)
        cards3dState.perItemTransform[id]!.x = defaultX * (1 + (0.35 * (value - 35)) / 100);
  });
  onClick('btnCardAutoSpin', () => setAutoSpin(!cards3dState.autoSpin));
  onClick('btnCardResetAll', () => {
    // `restingItems` makes new objects, so every transform starts afresh. The view mode and the
    // selection stay.
    Object.assign(cards3dState, { perItemTransform: restingItems(), soloFocus: false });
    rebuildCards3DStage();
  });

  /** A card moves from where it rests; a tier from the middle. */
  const base = () => (cards3dState.viewMode === 'specials' ? selectedCard() : { defaultX: 0, defaultY: 0 });
  onSlide('rngCardIndX', (value) => {
    // The slider counts hundredths of a stage unit: 150 reads 1.50 and puts the item 1.5 units
    // from its base.
    write('lblCardIndX', (value / 100).toFixed(2));
    activeItem().x = base().defaultX + value / 100;
  });
  onSlide('rngCardIndY', (value) => {
    write('lblCardIndY', (value / 100).toFixed(2));
    activeItem().y = base().defaultY + value / 100;
  });
  onSlide('rngCardIndPitch', (value) => place({ pitch: radians(value) }));

  onRowClick('deckTiersGrid', '.tier-row', ({ dataset }) => select({ selectedTierId: dataset.tierId! }));
  onRowClick('individualCards3dGrid', '.spec-row', ({ dataset }) => {
    // The mode has to change before `select`, whose rebuild then sees the new mode and the new
    // card together.
    if (cards3dState.viewMode === 'decks') setModeUI('specials');
    select({ selectedCardId: dataset.specId! });
  });
  onClick('btnEquipCardTierOnTable', equipTier);
}

function animateCards3DLoop(now: number): void {
  // Asked for first, so the loop goes on even if drawing this frame throws.
  requestAnimationFrame(animateCards3DLoop);
  // The step is per frame, not per second: at 60 frames a second a full turn takes about 6.5
  // seconds.
  if (cards3dState.autoSpin && !cards3dState.isDragging) place({ yaw: activeItem().yaw + 0.016 });
  stage?.drawCards(now / 1000);
}

/** The cards are painted with pictures of the page, so these come first. */
async function startCards(container: HTMLElement): Promise<void> {
  try {
    const [loaded] = await Promise.all([import('./card-stage'), preparePictures()]);
    loaded.openCardStage(container);
    // Set only after `openCardStage` has succeeded, so nobody can call a stage that failed to
    // open.
    stage = loaded;
  } catch {
    // A deck is chosen for the table all the same.
    tellWithout3D(container);
    // Without a stage the frame loop never starts.
    return;
  }
  rebuildCards3DStage();
  requestAnimationFrame(animateCards3DLoop);
}

/** The 3D library comes when somebody first looks at the cards. */
export function initCards3DEvents(): void {
  wireCards();
  rebuildCards3DStage();
  const container = byId('cards3dCanvasWrapper');
  const observer = new ResizeObserver(() => {
    // A hidden container has no width. The observer reports again when it gets one, and is cut off
    // before the start so that this happens only once.
    if (!container.clientWidth) return;
    observer.disconnect();
    startCards(container);
  });
  observer.observe(container);
}
