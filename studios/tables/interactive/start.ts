/*
 * Builds the whole interactive scene once the window has loaded, then draws it frame after frame.
 * Importing the module already puts the starting state and the resize and animate functions on the
 * shared page object, and the two bare imports add theirs in the same way. The load handler
 * prepares the panels, builds the scene, chooses the orbit view and enters the loop, in that
 * order, because each frame reads the camera, lights and groups made before it. Within a frame
 * everything moves first and the picture is rendered last.
 */
import * as THREE from 'three';
import { interactive as page } from '../../page';
import { trueColours } from '../assemble';
import { moveCamera, offerCameraPresets, startAt } from '../cameras';
import { paintEnvironment } from '../environment';
import { blendLights } from '../lights';
import { isPhone, offerToast, preparePanels } from '../panels';
import { buildAmbientParticles, driftParticles } from '../particles';
import { listenToSliders } from '../settings';
import { restShadows } from '../shadows';
import { keyLight, placed, setUpStage } from '../stage';
import { createHighResCardTextures } from './card-pictures';
import { buildGameplayLayer, moveCards } from './cards';
import { countFrame } from './frame-rate';
import { listenToPointer } from './picking';
import { buildSocketsOverlay, placeSocketLabels } from './sockets';
import { TABLES } from './tables';
import { popIn } from './themes';
import './props';
import './settings';

// Imported modules run before this assignment, so they may read the clock, the theme or these
// flags only inside functions called later, not while they load.
Object.assign(page, {
  clock: new THREE.Clock(),
  currentTheme: 'casino',
  tableModels: {},
  showParticles: true,
  showSockets: false,
  isWireframe: false,
} satisfies Partial<typeof page>);

offerToast(2300);
offerCameraPresets({
  orbit: [[0, 4.6, 5.5], [0, -0.15, 0], 1.5],
  topdown: [[0, 6.7, 0.75], [0, 0, 0], 1.6],
  player: [
    [0, 2.35, 4.15],
    [0, -0.05, -0.35],
  ],
  macro: [
    [-1.35, 1.45, 2.15],
    [-1.95, 0.15, 0.55],
  ],
});

/**
 * Colours, strengths and places of the ambient, key and point lights equal those in the casino
 * profile, so the first theme switch changes nothing visible in them. The rim and under lights
 * belong to no profile and keep these values through theme changes.
 */
function light() {
  page.ambientLight = new THREE.AmbientLight(0x10291e, 0.65);
  page.dirLight = keyLight(0xfff3db, 1.45, [3.2, 8.8, 4.2], 4.2, 22, -0.0004);
  page.pointLight = placed(new THREE.PointLight(0xffcf75, 1.15, 14), 0, 3.4, 0);
  page.pointLight.castShadow = true;
  // It looks in six directions, and each costs a picture of this size.
  page.pointLight.shadow.mapSize.set(256, 256);
  page.rimLight = placed(new THREE.DirectionalLight(0x38bdf8, 0.55), -4.5, 3, -5);
  page.underLight = placed(new THREE.PointLight(0xffb366, 0.45, 8), 0, -1.1, 1.8);
  page.scene.add(page.ambientLight, page.dirLight, page.pointLight, page.rimLight, page.underLight);
}

function layFloor() {
  const disc = placed(
    new THREE.Mesh(
      new THREE.CylinderGeometry(5.5, 5.8, 0.12, 64),
      new THREE.MeshStandardMaterial({ color: 0x070a10, roughness: 0.85, metalness: 0.2 }),
    ),
    0,
    -1.78,
    0,
  );
  disc.receiveShadow = true;
  const rim = placed(
    new THREE.Mesh(
      new THREE.TorusGeometry(5.52, 0.03, 16, 96),
      new THREE.MeshStandardMaterial({
        color: 0x38bdf8,
        emissive: 0x0284c7,
        emissiveIntensity: 0.4,
        roughness: 0.2,
        metalness: 0.8,
      }),
    ),
    0,
    -1.72,
    0,
  );
  // A torus is made standing upright in the XY plane; a quarter turn lays it flat around the disc.
  rim.rotation.x = Math.PI / 2;
  const floor = new THREE.Group().add(disc, rim);
  trueColours(floor);
  page.scene.add(floor);
}

/**
 * The order carries dependencies: lights and floor need the scene, the socket overlay needs
 * rootTableGroup, and the tables must be built before the theme switch decides which of them is
 * visible.
 */
function initScene() {
  // Eye and target match the orbit preset above, and background and exposure set the look before a
  // theme is applied. Keep the preset and these two in step.
  const renderer = setUpStage({
    background: 0x050c09,
    fog: 0.028,
    view: [40, 100],
    eye: [0, 4.6, 5.5],
    target: [0, -0.15, 0],
    exposure: 1.2,
    damping: 0.055,
    lowest: 0.62,
    farthest: 12,
  });
  page.scene.environment = paintEnvironment(renderer, {
    walls: [
      [0, '#0f172a'],
      [0.48, '#1e293b'],
      [0.52, '#090d16'],
      [1, '#020408'],
    ],
    innerRadius: 5,
    lamps: [
      { at: [256, 110], size: [140, 45], colour: [255, 245, 225], strength: 0.95 },
      { at: [768, 110], size: [140, 45], colour: [210, 240, 255], strength: 0.9 },
      { at: [512, 65], size: [220, 30], colour: [255, 230, 190], strength: 0.85 },
      { at: [140, 210], size: [80, 28], colour: [56, 189, 248], strength: 0.5 },
      { at: [880, 210], size: [80, 28], colour: [251, 191, 36], strength: 0.5 },
    ],
  });
  light();
  layFloor();
  page.rootTableGroup = new THREE.Group();
  page.scene.add(page.rootTableGroup);
  page.cardTextures = createHighResCardTextures();

  page.buildCasinoTableHD();
  page.buildTavernTableHD();
  page.buildCyberTableHD();
  page.buildZenTableHD();
  page.buildOccultTableHD();

  buildGameplayLayer();
  buildAmbientParticles({
    count: 90,
    spread: [3.25, 2.25],
    heights: [0, 3.2],
    drift: 0.06,
    rise: [0.12, 0.34],
    size: 0.09,
    opacity: 0.65,
    colour: 0xffd584,
    wrap: [3.2, 0.05],
  });
  buildSocketsOverlay();
  // The arrow looks the function up on page at each resize, so a replacement assigned later is
  // still the one that runs.
  addEventListener('resize', () => page.onWindowResize());
  listenToPointer(renderer.domElement);

  // Immediate, so that the lights jump into place and no toast greets the page for a choice nobody
  // made.
  page.switchTableTheme('casino', true);
  page.updatePBRSettings();
  // Three opening cards are dealt silently, 250 ms apart, so that they arrive one after another.
  for (const wait of [300, 550, 800]) setTimeout(() => page.dealNextCard(true), wait);
}

// The projection matrix is only recomputed on request; without that call the new aspect would have
// no effect and the picture would look stretched.
page.onWindowResize = () => {
  page.camera.aspect = innerWidth / innerHeight;
  page.camera.updateProjectionMatrix();
  page.renderer?.setSize(innerWidth, innerHeight);
};

page.animate = () => {
  requestAnimationFrame(page.animate);
  // After a pause, such as a tab in the background, the true delta may be seconds long. Capped at
  // 0.1, it keeps eased movements from overshooting: a 5 s gap moves them as far as 0.1 s would.
  const delta = Math.min(page.clock.getDelta(), 0.1);
  // Read after getDelta, which is what advances it. It holds the full time, without the cap.
  const time = page.clock.elapsedTime;
  countFrame();
  popIn(delta);
  blendLights(delta);
  moveCamera(delta);
  moveCards(delta);
  driftParticles(delta);
  // The theme can also be 'all', which has no entry in TABLES, so no single table is stepped then.
  if (page.currentTheme !== 'all') TABLES[page.currentTheme]?.step?.(time, delta);
  placeSocketLabels();
  page.controls.update();
  restShadows();
  page.renderer!.render(page.scene, page.camera);
};

addEventListener('load', () => {
  preparePanels();
  listenToSliders(() => page.updatePBRSettings());
  if (isPhone()) page.toggleInspector();
  initScene();
  startAt('orbit');
  page.animate();
});
