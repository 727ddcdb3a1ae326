/*
 * Sets up the signature page and runs its frames. The modules share their state through the `page`
 * object: first come the flags and the functions that need no scene, then, once the document is
 * ready, stage, lights, floor, tables and particles, and last the loop. In each frame whatever
 * moves is moved first, then the shadows are checked, then the picture is drawn.
 */
import * as THREE from 'three';
import { signature as page } from '../../page';
import { trueColours } from '../assemble';
import { moveCamera, offerCameraPresets, startAt } from '../cameras';
import { paintEnvironment } from '../environment';
import { withoutGlare } from '../glare';
import { blendLights } from '../lights';
import { isPhone, offerToast, preparePanels } from '../panels';
import { buildAmbientParticles, driftParticles } from '../particles';
import { listenToSliders } from '../settings';
import { restShadows } from '../shadows';
import { keyLight, placed, setUpStage } from '../stage';
import { addBloom } from './bloom';
import { createVolumetricGodRayCone } from './light-cone';
import { stepTables } from './tables';
import { popIn, sweepKeyLight } from './themes';
import './settings';

// The clock starts by itself at its first `getDelta`, so the time spent building the scene does
// not count and the first frame begins at 0.
Object.assign(page, {
  clock: new THREE.Clock(),
  currentTheme: 'casino',
  tableModels: {},
  showParticles: true,
  isWireframe: false,
  showGodRays: true,
  dynamicLightOrbit: true,
} satisfies Partial<typeof page>);

offerToast(2200);
offerCameraPresets({
  orbit: [[0, 3.8, 5.8], [0, -0.35, 0], 1.5],
  topdown: [[0, 6.6, 0.7], [0, 0, 0], 1.7],
  low: [
    [3.6, -0.35, 4.4],
    [0, -0.75, 0],
  ],
  grazing: [
    [-3.4, 0.65, 2.8],
    [0.4, -0.05, -0.2],
  ],
  showroom: [[0, 7.5, 20.5], [0, -0.4, 0], 2.3],
});

/**
 * The lamps are kept on `page` because others need them later: `restShadows`, for one, reads the
 * key light and the spotlight in every frame.
 */
function light() {
  page.ambientLight = new THREE.AmbientLight(0x0d261a, 0.55);
  page.dirLight = keyLight(0xfff5e4, 1.65, [3.5, 8.5, 4.2], 4.8, 26, -0.0003);
  page.spotLight = placed(new THREE.SpotLight(0xffdf9e, 2.4, 18, 0.34 * Math.PI, 0.65, 1.5), 0, 6.2, 0);
  page.spotLight.castShadow = true;
  page.rimLight = placed(new THREE.DirectionalLight(0x38bdf8, 0.75), -5, 2.8, -5.5);
  page.underLight = placed(new THREE.PointLight(0xffb366, 0.65, 9), 0, -1.05, 2);
  page.scene.add(page.ambientLight, page.dirLight, page.spotLight, page.rimLight, page.underLight);
}

function paintContactShadow() {
  const canvas = document.createElement('canvas');
  canvas.width = canvas.height = 256;
  const ink = canvas.getContext('2d')!;
  // The shade is fully clear at radius 120, short of the canvas edge at 128, so the plane's
  // straight borders do not show. The plane is wider than deep and stretches the round shade into
  // an oval.
  const shade = ink.createRadialGradient(128, 128, 15, 128, 128, 120);
  shade.addColorStop(0, 'rgba(0,0,0,0.92)');
  shade.addColorStop(0.65, 'rgba(0,0,0,0.45)');
  shade.addColorStop(1, 'rgba(0,0,0,0)');
  ink.fillStyle = shade;
  ink.fillRect(0, 0, 256, 256);
  return new THREE.CanvasTexture(canvas);
}

function layFloor() {
  // Floor, shadow and ring are stacked closely: the disc is 0.14 thick around -1.78 and so ends at
  // -1.71, the shadow lies at -1.705 and the ring at -1.7. At equal heights they would flicker
  // through each other.
  const disc = placed(
    new THREE.Mesh(
      new THREE.CylinderGeometry(24, 24, 0.14, 96),
      withoutGlare(
        new THREE.MeshPhysicalMaterial({
          color: 0x05080f,
          roughness: 0.14,
          metalness: 0.75,
          clearcoat: 1,
          clearcoatRoughness: 0.1,
          // The studio's coloured lamps belong on the tables; a floor full of them would outshine these.
          envMapIntensity: 0.25,
        }),
      ),
    ),
    0,
    -1.78,
    0,
  );
  disc.receiveShadow = true;
  page.contactShadowMesh = placed(
    new THREE.Mesh(
      new THREE.PlaneGeometry(6.8, 4.4),
      new THREE.MeshBasicMaterial({ map: paintContactShadow(), transparent: true, depthWrite: false }),
    ),
    0,
    -1.705,
    0,
  );
  page.floorRimMesh = placed(
    new THREE.Mesh(
      new THREE.TorusGeometry(3.85, 0.025, 16, 120),
      new THREE.MeshBasicMaterial({ color: 0xffdf9e }),
    ),
    0,
    -1.7,
    0,
  );
  // Plane and ring are made standing upright. The plane must turn this way round to face up, as
  // its back is not drawn; for the ring either direction would do.
  page.contactShadowMesh.rotation.x = -Math.PI / 2;
  page.floorRimMesh.rotation.x = Math.PI / 2;
  const floor = new THREE.Group().add(disc, page.contactShadowMesh, page.floorRimMesh);
  trueColours(floor);
  page.scene.add(floor);
}

function initScene() {
  const renderer = setUpStage({
    background: 0x030906,
    fog: 0.022,
    view: [38, 150],
    eye: [0, 3.8, 5.8],
    target: [0, -0.35, 0],
    exposure: 1.25,
    damping: 0.05,
    lowest: 0.65,
    farthest: 38,
  });
  page.scene.environment = paintEnvironment(renderer, {
    walls: [
      [0, '#0f172a'],
      [0.46, '#1e293b'],
      [0.5, '#060911'],
      [1, '#010204'],
    ],
    innerRadius: 4,
    lamps: [
      { at: [220, 95], size: [145, 36], colour: [255, 250, 240], strength: 1, halfway: 0.45 },
      { at: [512, 55], size: [240, 24], colour: [255, 238, 205], strength: 0.95, halfway: 0.4 },
      { at: [804, 95], size: [145, 36], colour: [205, 240, 255], strength: 0.95, halfway: 0.4 },
      { at: [110, 205], size: [90, 22], colour: [56, 189, 248], strength: 0.7, halfway: 0.7 },
      { at: [914, 205], size: [90, 22], colour: [251, 191, 36], strength: 0.7, halfway: 0.7 },
    ],
  });
  // Needs the scene and camera that `setUpStage` has provided. The pass holds the scene itself, so
  // all that is added below is drawn too.
  addBloom(renderer);
  light();
  layFloor();
  createVolumetricGodRayCone();
  // Has to exist before the settings are applied, as they walk through this group to find the
  // materials.
  page.rootTableGroup = new THREE.Group();
  page.scene.add(page.rootTableGroup);

  page.buildCasinoTableBareHD();
  page.buildTavernTableBareHD();
  page.buildCyberTableBareHD();
  page.buildZenTableBareHD();
  page.buildOccultTableBareHD();

  // From -1.2 up to 3.5 a speck climbs 4.7, which takes between 13 and 39 seconds at these speeds.
  buildAmbientParticles({
    count: 130,
    spread: [4.5, 3],
    heights: [-1.2, 3.6],
    drift: 0.07,
    rise: [0.12, 0.36],
    size: 0.11,
    opacity: 0.75,
    colour: 0xffdf9e,
    glow: 'rgba(255,240,200,0.6)',
    wrap: [3.5, -1.2],
  });
  addEventListener('resize', () => page.onWindowResize());

  page.switchTableTheme('casino', true);
  // Comes after the tables are built, because it changes only the materials that it finds at that
  // moment.
  page.updateVFXSettings();
}

page.onWindowResize = () => {
  if (!page.camera || !page.renderer) return;
  page.camera.aspect = innerWidth / innerHeight;
  page.camera.updateProjectionMatrix();
  page.renderer.setSize(innerWidth, innerHeight);
  // The composer has render targets of its own, which do not follow the renderer's size.
  page.composer?.setSize(innerWidth, innerHeight);
};

page.animate = () => {
  // Asked for first, so an error further down costs one frame and not the whole loop.
  requestAnimationFrame(page.animate);
  // `getDelta` also moves `elapsedTime` on, so it must come before the next line. Only the delta
  // is capped: after a pause of five seconds the eased motions advance by 0.1, while those that
  // follow the time jump by the full five.
  const delta = Math.min(page.clock.getDelta(), 0.1);
  const time = page.clock.elapsedTime;
  popIn(delta);
  blendLights(delta);
  page.godRayUniforms.uTime.value = time;
  sweepKeyLight(time);
  moveCamera(delta);
  stepTables(time, delta);
  driftParticles(delta);
  page.controls.update();
  // Compares where lamps and casters now stand, so it belongs after everything that moves them and
  // before the drawing.
  restShadows();
  if (page.composer) page.composer.render();
  else page.renderer!.render(page.scene, page.camera);
};

document.addEventListener('DOMContentLoaded', () => {
  preparePanels();
  listenToSliders(() => page.updateVFXSettings());
  // This toggles rather than hides, so it counts on the panel being open in the page as loaded.
  if (isPhone()) page.toggleVFXPanel();
  // Camera and loop both rely on the stage, so they come after it.
  initScene();
  startAt('orbit');
  page.animate();
});
