/*
 * Dresses the five tables for the signature page. Each `parts` makes the materials and hands them
 * to the frame that the table's own module builds; casino, tavern, cyber and occult ask for the
 * bare form with a final `true`. What has to move or glow later is left in `page.animatedShaders`,
 * and the `step` methods read it there, so the tables are built before the frames begin. Motion
 * follows the elapsed time alone, so a skipped frame leaves nothing to catch up on.
 */
import * as THREE from 'three';
import { signature as page } from '../../page';
import type { Table } from '../assemble';
import { casinoFrame } from '../casino';
import { cyberFrame } from '../cyber';
import { withoutGlare } from '../glare';
import {
  createBambooPBR,
  createCarbonWeaveNormalMap,
  createCasinoFeltPBR,
  createOccultVelvetPBR,
  createRockPBR,
  createSlatePBR,
  createTatamiPBR,
  createTavernRuneStonePBR,
  createTuftedLeatherNormalMap,
  createWoodPBR,
  createZenSandPBR,
} from '../materials/embossed';
import { occultFrame } from '../occult';
import { box } from '../solids';
import { tavernFrame } from '../tavern';
import { zenFrame } from '../zen';
import { liveGlass, updateCyberPlayfieldShader } from './live-glass';

const { MeshPhysicalMaterial: Varnished, MeshStandardMaterial: Plain } = THREE;

/**
 * Makes a new vector on every call. The material keeps the very object it is given, so a shared
 * one would let a change to one material's relief reach the others.
 */
const relief = (strength: number) => ({ normalScale: new THREE.Vector2(strength, strength) });

/** The haze under the lamp pales all it lies over: cloth, sand and bamboo are dyed a little darker for it. */
const SHADED = 0xd0d0d0;

export const casino: Table = {
  parts: () =>
    casinoFrame(
      {
        felt: new Plain({
          color: SHADED,
          ...createCasinoFeltPBR(),
          ...relief(0.55),
          roughness: 0.86,
          metalness: 0.02,
        }),
        mahogany: new Varnished({
          ...createWoodPBR('#421006', '#210602', '#6e210e'),
          ...relief(0.35),
          roughness: 0.08,
          metalness: 0.05,
          clearcoat: 1,
          clearcoatRoughness: 0.04,
          reflectivity: 1,
        }),
        leather: new Varnished({
          color: 0x101216,
          normalMap: createTuftedLeatherNormalMap(),
          // From across a room each quilt is a few pixels: any shinier, and single ones would flash up white.
          ...relief(0.6),
          roughness: 0.52,
          metalness: 0.04,
          clearcoat: 0.12,
          clearcoatRoughness: 0.5,
        }),
        brass: new Varnished({ color: 0xfbbf24, roughness: 0.12, metalness: 0.96, clearcoat: 0.6 }),
        well: new Plain({ color: 0x090b10, roughness: 0.3, metalness: 0.7 }),
      },
      true,
    ),
};

export const tavern: Table = {
  parts() {
    const rune = new Plain({
      ...createTavernRuneStonePBR(),
      ...relief(1.1),
      emissive: 0xff6a00,
      emissiveIntensity: 1.25,
      roughness: 0.72,
      metalness: 0.15,
    });
    // Kept so that `step` can reach the material without searching the table for it.
    page.animatedShaders.tavernRuneMat = rune;
    return tavernFrame(
      {
        oak: new Plain({
          ...createWoodPBR('#593315', '#2b1505', '#7d4a22', 6, true),
          ...relief(0.95),
          roughness: 0.78,
          metalness: 0.04,
        }),
        iron: new Plain({ color: 0x242930, roughness: 0.36, metalness: 0.91 }),
        rune,
      },
      true,
    );
  },
  /** The embers under the runes breathe, also while the table is hidden. */
  step(time) {
    const { tavernRuneMat } = page.animatedShaders;
    // Breathes between 0.7 and 1.6, about once in two seconds. This replaces the intensity given
    // when the material was made.
    if (tavernRuneMat) tavernRuneMat.emissiveIntensity = 1.15 + 0.45 * Math.sin(3.2 * time);
  },
};

export const cyber: Table = {
  parts() {
    const shaders = page.animatedShaders;
    // A fresh list for each build, so rings of an earlier table do not linger. The frame gets this
    // same array and `step` reads it from `animatedShaders`; putting another array there
    // afterwards would part the two.
    shaders.cyberCoreRings = [];
    // One texture serves as colour and as glow, so a single redraw changes both. With white as the
    // emissive colour the lines shine in their own hues.
    const field = liveGlass();
    return cyberFrame(
      {
        gunmetal: new Varnished({ color: 0x162032, roughness: 0.18, metalness: 0.94, clearcoat: 0.5 }),
        carbon: new Varnished({
          color: 0x0b1019,
          normalMap: createCarbonWeaveNormalMap(),
          ...relief(0.65),
          roughness: 0.28,
          metalness: 0.72,
          clearcoat: 0.45,
        }),
        glass: withoutGlare(
          new Varnished({
            map: field,
            emissiveMap: field,
            emissive: 0xffffff,
            emissiveIntensity: 0.95,
            roughness: 0.05,
            metalness: 0.25,
            clearcoat: 1,
            clearcoatRoughness: 0.02,
          }),
          0.35,
        ),
        rod: new Plain({ color: 0xffffff, roughness: 0.06, metalness: 0.98 }),
      },
      shaders.cyberCoreRings,
      true,
    );
  },
  step(time) {
    // Drawing the field and uploading it again costs time in every frame, so this rests unless the
    // table can be seen, alone or among all.
    if (page.currentTheme !== 'cyber' && page.currentTheme !== 'all') return;
    updateCyberPlayfieldShader(time);
    // Neighbouring rings turn against each other: after two seconds those with an even index stand
    // at 1.8 and the odd ones at -1.8.
    for (const [index, ring] of page.animatedShaders.cyberCoreRings.entries())
      ring.rotation.y = (index % 2 ? -0.9 : 0.9) * time;
  },
};

/**
 * The one table here without a `step`, since nothing on it moves. Its frame takes no flag for the
 * bare form; the gold sheet is added beside the frame's parts instead.
 */
export const zen: Table = {
  parts: () => [
    ...zenFrame({
      bamboo: new Varnished({
        color: SHADED,
        ...createBambooPBR('#e6c99a', '#cca56c', '#f5e1be'),
        ...relief(0.35),
        roughness: 0.35,
        metalness: 0.02,
        clearcoat: 0.35,
        clearcoatRoughness: 0.3,
      }),
      slate: new Varnished({
        ...createSlatePBR(),
        color: 0x222830,
        roughness: 0.72,
        metalness: 0.06,
        clearcoat: 0.15,
        clearcoatRoughness: 0.5,
      }),
      sand: new Plain({ color: SHADED, ...createZenSandPBR(), ...relief(1.25), roughness: 0.88 }),
      tatami: new Plain({ ...createTatamiPBR(), color: 0x99a178, roughness: 0.85 }),
    }),
    {
      solid: box(3.41, 0.035, 2.11, 0.004),
      at: [0, 0.008, 0],
      material: new Plain({ color: 0xfbbf24, roughness: 0.2, metalness: 0.9 }),
    },
  ],
};

export const occult: Table = {
  parts() {
    // Used twice, as colour and as glow, so the pattern itself shines and the dark cloth stays
    // dark.
    const picture = createOccultVelvetPBR();
    const velvet = new Plain({
      map: picture,
      emissiveMap: picture,
      emissive: 0xf59e0b,
      emissiveIntensity: 0.78,
      roughness: 0.82,
    });
    page.animatedShaders.occultVelvetMat = velvet;
    // The stones get a clone of this. A clone shares the textures but has its own settings, so
    // dulling the stones leaves the slab's polish as it is.
    const rock = new Varnished({
      ...createRockPBR('#141218', '#08070a', '#282430'),
      ...relief(1.15),
      roughness: 0.38,
      metalness: 0.25,
      clearcoat: 0.65,
      clearcoatRoughness: 0.22,
    });
    // `animatedShaders` goes in as the keeper of the two rings, so they end up beside the velvet
    // and `step` finds all three in one place.
    return occultFrame(
      {
        rock,
        // A cleft face is flat: one that is turned to the lamp would shine white as a whole.
        shard: withoutGlare(rock.clone(), 0.5),
        gold: new Varnished({ color: 0xf59e0b, roughness: 0.18, metalness: 0.94, clearcoat: 0.5 }),
        velvet,
      },
      page.animatedShaders,
      true,
    );
  },
  step(time) {
    const { occultAstrolabeOuter, occultAstrolabeInner, occultVelvetMat } = page.animatedShaders;
    // A turn takes about 25 seconds for the outer ring and just under 16 for the inner one, the
    // other way.
    if (occultAstrolabeOuter) occultAstrolabeOuter.rotation.y = 0.25 * time;
    if (occultAstrolabeInner) occultAstrolabeInner.rotation.y = -0.4 * time;
    // Swings between 0.42 and 0.98, once in about 2.6 seconds.
    if (occultVelvetMat) occultVelvetMat.emissiveIntensity = 0.7 + 0.28 * Math.sin(2.4 * time);
  },
};
