/*
 * Holds the texts and lights of each theme and carries out the change from one table to another. A
 * switch sets the current theme, shows its model slightly shrunken, writes a light target on page
 * and fills the panels. The rest is spread over the following frames: popIn grows the model to
 * full size while the light blending closes in on the target. An immediate switch places the
 * lights at once and stays silent, but the model still grows.
 */
import { Color, Vector3 } from 'three';
import { interactive as page, type ThemeKey } from '../../page';
import type { Triple } from '../assemble';
import { moveLights } from '../lights';
import { find, markTheme, showIcon, write } from '../panels';
import { colourParticles } from '../particles';
import { applyWireframeState } from '../settings';

/**
 * The lighting of one theme as plain numbers and triples. A switch turns them into fresh Color and
 * Vector3 objects, so the profiles themselves are not touched by blending.
 */
interface Lights {
  dirColor: number;
  dirIntensity: number;
  dirPos: Triple;
  pointColor: number;
  pointIntensity: number;
  pointPos: Triple;
  ambColor: number;
  ambIntensity: number;
  bgColor: number;
}

/**
 * What one theme shows in the panels, with its lights. The polycount is fixed text that nothing
 * here measures, so it has to be edited by hand when a model changes.
 */
interface Profile {
  title: string;
  subtitle: string;
  polycount: string;
  propLabel: string;
  icon: string;
  details: string;
  lights: Lights;
}

/**
 * Typed as a full record, so a theme added to ThemeKey without a profile fails to compile. The
 * keys also decide which names a switch accepts and are handed to markTheme for the tabs.
 */
const PROFILES: Record<ThemeKey, Profile> = {
  casino: {
    title: '1. TABLE DE CASINO VIP — MONTE-CARLO',
    subtitle: 'Feutrine Brossée, Acajou Verni Clearcoat & Laiton',
    polycount: '16 420 tris (Haute Définition)',
    propLabel: 'Miser des Jetons VIP',
    icon: 'gem',
    details:
      'Une feutrine émeraude brossée, bordée d’un rail d’acajou verni et d’un accoudoir de cuir capitonné clouté de laiton. Sur le tapis : le sabot en acrylique fumé, les piles de jetons, leur présentoir chromé et un verre de whisky aux glaçons encore nets. Deux pieds cannelés et un repose-pieds en laiton la portent.',
    lights: {
      dirColor: 0xfff3db,
      dirIntensity: 1.45,
      dirPos: [3.2, 8.8, 4.2],
      pointColor: 0xffcf75,
      pointIntensity: 1.15,
      pointPos: [0, 3.4, 0],
      ambColor: 0x10291e,
      ambIntensity: 0.65,
      bgColor: 0x050c09,
    },
  },
  tavern: {
    title: "2. L'ÉTABLI DE TAVERNE — FORGE & RUNES",
    subtitle: 'Madriers de Chêne Entaillés, Fer Forgé & Cire Fondue',
    polycount: '18 940 tris (Haute Définition)',
    propLabel: 'Attiser la Flamme & Runes',
    icon: 'flame',
    details:
      'Six madriers de chêne entaillés par les ans, cerclés de fer forgé et rivetés, autour d’une dalle de granit où rougeoient des runes. Une dague est restée plantée dans le bois ; la bougie coule sur sa soucoupe, la chope mousse encore et la bourse de daim laisse échapper ses pièces d’or. Le tout repose sur un tréteau massif.',
    lights: {
      dirColor: 0xffba75,
      dirIntensity: 1.1,
      dirPos: [-3.5, 7.8, 3.2],
      pointColor: 0xff7714,
      pointIntensity: 2.1,
      pointPos: [-2.05, 1.35, -1],
      ambColor: 0x2c1910,
      ambIntensity: 0.6,
      bgColor: 0x0d0704,
    },
  },
  cyber: {
    title: "3. L'HOLOTABLE CYBERNÉTIQUE — NEXUS 2099",
    subtitle: 'Fibre de Carbone, Verre Trempé & Hologrammes 3D',
    polycount: '15 680 tris (Haute Définition)',
    propLabel: 'Surcharger le Noyau Holo',
    icon: 'chip',
    details:
      'Un châssis hexagonal en fibre de carbone, gardé par six butées de métal sombre coiffées de néons. Sous le verre trempé courent les circuits et les baies de cartes. Trois écrans flottent au-dessus de leurs émetteurs, une barre de huit segments compte le tour, et quatre vérins chromés entourent le noyau et ses anneaux d’énergie.',
    lights: {
      dirColor: 0xb0ecff,
      dirIntensity: 1.15,
      dirPos: [0, 9, 4.5],
      pointColor: 0x00f0ff,
      pointIntensity: 1.85,
      pointPos: [0, 2.5, 0],
      ambColor: 0x0a192f,
      ambIntensity: 0.75,
      bgColor: 0x030710,
    },
  },
  zen: {
    title: '4. LE PLATEAU ZEN — PAVILLON DE KYOTO',
    subtitle: 'Bambou Lamellé, Jardin de Sable Ratissé & Céramique',
    polycount: '14 320 tris (Haute Définition)',
    propLabel: 'Ratissage Zen & Vapeur',
    icon: 'lotus',
    details:
      'Un cadre de bambou lamellé entoure un jardin de sable blanc, ratissé en cercles autour d’une île d’ardoise mate où l’on pose les cartes. Un bonsaï dans son pot émaillé, un bol de matcha dont monte la vapeur et quelques pierres de Go l’accompagnent. La table basse se tient sur quatre pieds fuselés, au-dessus d’un tatami.',
    lights: {
      dirColor: 0xfffcf5,
      dirIntensity: 1.5,
      dirPos: [4, 9.2, 3.8],
      pointColor: 0xffeacc,
      pointIntensity: 0.75,
      pointPos: [-1.4, 3.2, 1],
      ambColor: 0x4f4b44,
      ambIntensity: 0.85,
      bgColor: 0x101417,
    },
  },
  occult: {
    title: "5. L'AUTEL OCCULTE — SANCTUAIRE D'OBSIDIENNE",
    subtitle: 'Basalte Fracturé, Velours Cramoisi & Astrolabe Doré',
    polycount: '19 750 tris (Haute Définition)',
    propLabel: 'Retourner le Sablier Rituel',
    icon: 'skull',
    details:
      'Une dalle de basalte aux bords éclatés, couverte d’un velours cramoisi brodé d’or où tournent les deux anneaux d’un astrolabe. Un crâne coiffé d’une bougie rouge veille sur un sablier d’ambre et d’os et sur une balance rituelle dorée. Deux piliers octogonaux cerclés d’or la dressent sur son estrade de pierre.',
    lights: {
      dirColor: 0xf08585,
      dirIntensity: 1,
      dirPos: [2.5, 8.2, 2.8],
      pointColor: 0xff9d1c,
      pointIntensity: 1.75,
      pointPos: [0, 2.3, 0],
      ambColor: 0x1d0b24,
      ambIntensity: 0.65,
      bgColor: 0x07030a,
    },
  },
};

// The same object, not a copy: a change made through page.TABLE_SPECS also changes what the next
// switch shows.
page.TABLE_SPECS = PROFILES;

// Changes the state on page first and the panels afterwards. Calling it again with the current
// theme is allowed and replays the growth and, unless immediate, the toast.
page.switchTableTheme = (theme, immediate = false) => {
  // Names without a profile of their own leave everything as it was. That covers 'all', and also
  // inherited names such as 'toString', which a plain lookup would find.
  if (!Object.hasOwn(PROFILES, theme)) return;
  const profile = PROFILES[theme as ThemeKey];
  const { lights } = profile;
  page.currentTheme = theme;
  for (const [key, group] of Object.entries(page.tableModels)) {
    // Exactly the model whose key equals the theme stays visible. Only that one is shrunk to 0.94,
    // the starting size from which popIn lets it grow; hidden ones keep the scale they had.
    group.visible = key === theme;
    if (group.visible) group.scale.setScalar(0.94);
  }
  // Wireframe is applied again after the visible model has changed, so that the mode stays on
  // across a switch.
  if (page.isWireframe) applyWireframeState(true);

  // Replaced as a whole at each switch. If a blend is still under way, the lights simply turn from
  // where they are towards the new target, with no jump.
  page.targetLightState = {
    dirColor: new Color(lights.dirColor),
    dirIntensity: lights.dirIntensity,
    dirPos: new Vector3(...lights.dirPos),
    pointColor: new Color(lights.pointColor),
    pointIntensity: lights.pointIntensity,
    pointPos: new Vector3(...lights.pointPos),
    ambColor: new Color(lights.ambColor),
    ambIntensity: lights.ambIntensity,
    bgColor: new Color(lights.bgColor),
  };
  // A share of 1 covers the whole distance now. Otherwise the frame loop covers part of what is
  // left each time: at a delta of 0.02 s the share is 4.5 * 0.02 = 0.09.
  if (immediate) moveLights(1);
  colourParticles(lights.pointColor);

  write('header-title', profile.title);
  write('header-poly-badge', profile.polycount);
  write('spec-subtitle', profile.subtitle);
  write('spec-details-text', profile.details);
  write('prop-action-label', profile.propLabel);
  showIcon(profile.icon);
  markTheme(['side-tab', 'mob-tab'], Object.keys(PROFILES));
  if (!immediate) page.showToast(`Table sélectionnée : ${profile.title}`);
};

/** The table on show grows into its full size. */
export function popIn(delta: number): void {
  // Under 'all' there is no such model. The optional call then skips its argument too, so
  // group.scale is not read from undefined.
  const group = page.tableModels[page.currentTheme as ThemeKey];
  // Each frame adds a share of what is missing, so growth slows towards 1. From 0.94 with a delta
  // of 0.02, the step is 0.06 * 8 * 0.02 = 0.0096, giving 0.9496. The share has to stay below 1 to
  // avoid overshooting; the loop's cap of 0.1 s limits it to 0.8.
  group?.scale.addScalar((1 - group.scale.x) * 8 * delta);
}

page.toggleInspector = () => {
  // toggle returns whether the class is present afterwards, so true means the panel has just been
  // hidden and the chevron turns half round.
  const hidden = find('inspector-panel')!.classList.toggle('hidden');
  find('inspector-chevron')!.style.transform = `rotate(${hidden ? 180 : 0}deg)`;
};
