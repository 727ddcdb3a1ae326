/*
 * Gives each table theme its title, icon and lighting, and switches the page from one to another.
 * A switch first arranges the table groups, either all in a row or one alone in the middle, then
 * leaves the new lighting in `page.targetLightState` and updates bloom, floor rim, particles and
 * header at once. `popIn` and `sweepKeyLight` are to be called repeatedly afterwards: they work
 * from the current theme and the light target that the switch left on `page`.
 */
import { Color, Vector3 } from 'three';
import { signature as page, type ThemeKey } from '../../page';
import type { Triple } from '../assemble';
import { moveLights } from '../lights';
import { find, markTheme, showIcon, write } from '../panels';
import { colourParticles } from '../particles';
import { applyWireframeState, twoDecimals } from '../settings';

/**
 * The colours are plain hex numbers; the switch wraps them in fresh `Color` objects.
 * `bloomStrength` does not become part of the light target but goes straight to the bloom pass.
 */
interface Lights {
  dirColor: number;
  dirIntensity: number;
  dirPos: Triple;
  spotColor: number;
  spotIntensity: number;
  ambColor: number;
  ambIntensity: number;
  bgColor: number;
  godRayColor: number;
  bloomStrength: number;
}

interface Profile {
  title: string;
  subtitle: string;
  icon: string;
  lights: Lights;
}

const PROFILES: Record<ThemeKey | 'all', Profile> = {
  casino: {
    title: '1. TABLE DE CASINO VIP — MONTE-CARLO',
    subtitle: 'Feutrine Brossée, Acajou Verni Piano (Clearcoat 1.0) & Laiton Polie',
    icon: 'gem',
    lights: {
      dirColor: 0xfff5e4,
      dirIntensity: 1.65,
      dirPos: [3.5, 8.5, 4.2],
      spotColor: 0xffdf9e,
      spotIntensity: 2.4,
      ambColor: 0x0d261a,
      ambIntensity: 0.55,
      bgColor: 0x030906,
      godRayColor: 0xffdfa0,
      bloomStrength: 0.42,
    },
  },
  tavern: {
    title: "2. L'ÉTABLI DE TAVERNE — FORGE & RUNES",
    subtitle: 'Madriers de Chêne Brut (Normal Map Sobel), Fer Martelé & Runes de Magma',
    icon: 'flame',
    lights: {
      dirColor: 0xffb870,
      dirIntensity: 1.35,
      dirPos: [-3.5, 7.5, 3.5],
      spotColor: 0xff6a14,
      spotIntensity: 2.8,
      ambColor: 0x26140b,
      ambIntensity: 0.5,
      bgColor: 0x090402,
      godRayColor: 0xff7b29,
      bloomStrength: 0.68,
    },
  },
  cyber: {
    title: "3. L'HOLOTABLE CYBERNÉTIQUE — NEXUS 2099",
    subtitle: 'Carbone Tissé, Verre Trempé Fumé, Shaders Scanline & Néons Bloom',
    icon: 'chip',
    lights: {
      dirColor: 0xb8f2ff,
      dirIntensity: 1.25,
      dirPos: [0, 9, 4.2],
      spotColor: 0x00f0ff,
      spotIntensity: 2.6,
      ambColor: 0x071529,
      ambIntensity: 0.65,
      bgColor: 0x02050c,
      godRayColor: 0x00f0ff,
      bloomStrength: 0.92,
    },
  },
  zen: {
    title: '4. LE PLATEAU ZEN — PAVILLON DE KYOTO',
    subtitle: 'Bambou Satiné, Jardin de Quartz Ratissé en Relief 3D & Ardoise Mate',
    icon: 'lotus',
    lights: {
      dirColor: 0xfffdf9,
      dirIntensity: 1.75,
      dirPos: [4.2, 9, 3.8],
      spotColor: 0xfff0d4,
      spotIntensity: 1.9,
      ambColor: 0x3b3832,
      ambIntensity: 0.75,
      bgColor: 0x0b0e11,
      godRayColor: 0xfff3db,
      bloomStrength: 0.35,
    },
  },
  occult: {
    title: "5. L'AUTEL OCCULTE — SANCTUAIRE D'OBSIDIENNE",
    subtitle: 'Obsidienne Volcanique Clivée, Velours Cramoisi & Sceau Solaire Animé',
    icon: 'skull',
    lights: {
      dirColor: 0xfca5a5,
      dirIntensity: 1.2,
      dirPos: [2.6, 8.2, 3],
      spotColor: 0xff9914,
      spotIntensity: 2.7,
      ambColor: 0x1c0824,
      ambIntensity: 0.55,
      bgColor: 0x06020a,
      godRayColor: 0xff5e36,
      bloomStrength: 0.78,
    },
  },
  all: {
    title: 'GALERIE COMPARATIVE — LES 5 TABLES 3D',
    subtitle: 'Alignement complet des 5 architectures de tables avec éclairage studio HDR',
    icon: 'layers',
    lights: {
      dirColor: 0xffffff,
      dirIntensity: 1.65,
      dirPos: [0, 14, 9],
      spotColor: 0x38bdf8,
      spotIntensity: 1.8,
      ambColor: 0x1e293b,
      ambIntensity: 0.85,
      bgColor: 0x04070f,
      godRayColor: 0x7dd3fc,
      bloomStrength: 0.52,
    },
  },
};

page.TABLE_SPECS = PROFILES;
// Places along x, 6.5 apart and symmetrical about the cyber table, which stays at the origin.
page.SHOWROOM_X_OFFSETS = { casino: -13, tavern: -6.5, cyber: 0, zen: 6.5, occult: 13 };

/**
 * Set by `lineUp` and aimed at by `popIn`; sharing the value keeps the row from growing after it
 * appears.
 */
const SHOWROOM_SIZE = 0.92;

/**
 * `Object.entries` forgets the key type, so the cast restores it. The models are read anew at each
 * call, so groups added later are included.
 */
const tables = () =>
  Object.entries(page.tableModels) as [ThemeKey, (typeof page.tableModels)[ThemeKey] & {}][];

function lineUp() {
  for (const [theme, group] of tables()) {
    group.visible = true;
    group.position.set(page.SHOWROOM_X_OFFSETS[theme], 0, 0);
    group.scale.setScalar(SHOWROOM_SIZE);
  }
  // Hidden here whatever `showGodRays` says; `showOne` brings the user's choice back. The shadow
  // is stretched to run under the row, and `showOne` undoes that too.
  page.godRayConeMesh.visible = false;
  page.contactShadowMesh.scale.x = 4.5;
  page.setCameraPreset('showroom');
}

function showOne(theme: ThemeKey) {
  for (const [key, group] of tables()) {
    // Hidden groups are moved back as well, so none keeps its place from the row.
    group.position.set(0, 0, 0);
    group.visible = key === theme;
    // Starts a little too small, so that `popIn` has 0.06 left to grow.
    if (group.visible) group.scale.setScalar(0.94);
  }
  page.godRayConeMesh.visible = page.showGodRays;
  page.contactShadowMesh.scale.x = 1;
}

page.switchTableTheme = (theme, immediate = false) => {
  // `hasOwn` also turns away inherited names such as `toString`, which a plain lookup would find.
  // Without a scene nothing changes, not even `currentTheme`.
  if (!Object.hasOwn(PROFILES, theme) || !page.scene) return;
  const { title, subtitle, icon, lights } = PROFILES[theme];
  page.currentTheme = theme;
  if (theme === 'all') lineUp();
  else {
    showOne(theme);
    // Only this branch heeds `immediate` for the camera; `lineUp` moves it in either case.
    if (!immediate) page.setCameraPreset('orbit');
  }
  if (page.isWireframe) applyWireframeState(true);

  // New objects at each switch, so that changing the target never alters the profile.
  page.targetLightState = {
    dirColor: new Color(lights.dirColor),
    dirIntensity: lights.dirIntensity,
    dirPos: new Vector3(...lights.dirPos),
    spotColor: new Color(lights.spotColor),
    spotIntensity: lights.spotIntensity,
    ambColor: new Color(lights.ambColor),
    ambIntensity: lights.ambIntensity,
    bgColor: new Color(lights.bgColor),
    godRayColor: new Color(lights.godRayColor),
  };
  if (page.bloomPass) {
    page.bloomPass.strength = lights.bloomStrength;
    // The slider and its figure are brought into line with the new strength; a page without them
    // still gets the bloom.
    const slider = find('slider-bloom') as HTMLInputElement | null;
    if (slider && find('val-bloom')) {
      slider.value = String(lights.bloomStrength);
      write('val-bloom', twoDecimals(lights.bloomStrength));
    }
  }
  page.floorRimMesh.material.color.set(lights.spotColor).convertSRGBToLinear();
  colourParticles(lights.spotColor);
  if (immediate) moveLights(1);

  write('header-title', title);
  write('header-subtitle', subtitle);
  showIcon(icon);
  markTheme(['tab'], Object.keys(PROFILES));
  if (!immediate) page.showToast(title);
};

/** The tables on show grow into their size. */
export function popIn(delta: number): void {
  // The gap closes by a share of what is left: with a delta of 1/60, a table at 0.94 gains 0.06 *
  // 7 / 60 = 0.007.
  const size = page.currentTheme === 'all' ? SHOWROOM_SIZE : 1;
  for (const [, group] of tables())
    if (group.visible) group.scale.addScalar((size - group.scale.x) * 7 * delta);
}

/** The key light wanders around its place, so that varnish and gold glint. */
export function sweepKeyLight(time: number): void {
  const target = page.targetLightState;
  if (!page.dynamicLightOrbit || !target) return;
  // Reckoned from the target and not from the light's last position, so the swing never adds up to
  // a drift. For the casino, x runs between 1.3 and 5.7.
  page.dirLight.position.x = target.dirPos.x + 2.2 * Math.sin(0.75 * time);
  page.dirLight.position.z = target.dirPos.z + 1.8 * Math.cos(0.75 * time);
}
