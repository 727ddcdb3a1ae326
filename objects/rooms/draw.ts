import { css } from '../kit/canvas';
import type { Frame, Piece } from '../kit/furnishing';
import { moodOf } from '../kit/light';
import type { Palette } from '../kit/model';
import type { Workshop } from '../kit/workshop';
import { drawComfort } from './comfort';
import { eveningOf, hangTableLamp, LAMP_GLOW } from './evening-light';
import { FOCUS } from './focus';
import { LAMPS } from './lamps';
import type { RoomLook } from './models';
import { drawBeyond, drawFloor, drawShell } from './shell';

const SKIES: Record<
  RoomLook['sky'],
  { colours: [number, number, number]; power: number; sun: number; sunPower: number }
> = {
  day: { colours: [0x6f9fd8, 0xcfe3ee, 0x7fa35c], power: 1.5, sun: 0xfff0d6, sunPower: 2.6 },
  dusk: { colours: [0x3a4a94, 0xf0982a, 0x6a3420], power: 1.35, sun: 0xffb673, sunPower: 2 },
  night: { colours: [0x0d1638, 0x24367c, 0x0a1024], power: 1.7, sun: 0xa9bcff, sunPower: 0.9 },
};

/** What the windows show: sky, horizon and hills, with stars or lit windows at night. */
function skyMaterial({ THREE, picture, random, own }: Workshop, sky: RoomLook['sky']) {
  const { colours, power } = SKIES[sky];
  const map = picture(512, (ink, size) => {
    const air = ink.createLinearGradient(0, 0, 0, size);
    air.addColorStop(0, css(colours[0]));
    air.addColorStop(0.62, css(colours[1]));
    ink.fillStyle = air;
    ink.fillRect(0, 0, size, size);
    for (let index = 0; sky === 'night' && index < 60; index++) {
      ink.fillStyle = `rgba(255,240,200,${0.3 + random() * 0.7})`;
      ink.fillRect(random() * size, random() * size * 0.6, 2.4, 2.4);
    }
    ink.fillStyle = css(colours[2]);
    for (const [x, width, height] of [
      [0, 0.3, 0.3],
      [0.34, 0.26, 0.22],
      [0.66, 0.3, 0.34],
    ] as const) {
      ink.beginPath();
      ink.ellipse((x + width / 2) * size, size, width * size * 0.62, height * size, 0, 0, 7);
      ink.fill();
    }
    for (let index = 0; sky !== 'day' && index < 26; index++) {
      ink.fillStyle = '#ffd27a';
      ink.fillRect(random() * size, size * (0.82 + random() * 0.16), 5, 6);
    }
  });
  map.repeat.set(1 / 3.2, 1 / 3.4);
  const material = own(new THREE.MeshBasicMaterial({ map, side: THREE.DoubleSide }));
  material.color.setScalar(power * 0.55);
  return material;
}

export function drawRoom(shop: Workshop, look: RoomLook, palette: Palette, alone: boolean): Piece {
  const { THREE, part, paint } = shop;
  const { width, depth, height, shape } = look;
  const round = shape === 'circle';
  const floor = drawFloor(shop, look, palette);
  const { groups, paints, arches } = drawShell(shop, look, palette, skyMaterial(shop, look.sky));
  const glow = paint(palette.light, { glow: 1.4, rough: 0.6 });
  const fire = look.focus === 'fireplace' || look.focus === 'stove' || look.focus === 'boiler';
  const ember = fire ? paint(0xff8a3c, { glow: 1.8 }) : glow;

  const focus = part('Foyer', ...FOCUS[look.focus](shop, { ...paints, glow: ember }, palette, height));
  focus.position.z = -depth / 2 + (round ? 0.75 : 0.17);
  const lamps = part(
    'Lampes',
    ...LAMPS[look.lamps](shop, paints.metal, glow, height, width * (round ? 0.75 : 1), depth),
  );
  // Tubes are built into the ceiling; all other lamps look well without it.
  if (look.lamps === 'tubes') groups[4]!.add(lamps);
  const comfort = drawComfort(shop, look, palette, alone);

  const sky = SKIES[look.sky];
  const lights = part('');
  lights.name = 'Lumières';
  const hall = new THREE.HemisphereLight(0xffffff, palette.wood, 1);
  const sun = new THREE.DirectionalLight(sky.sun, sky.sunPower);
  sun.position.set(5, 9.5, 8);
  sun.castShadow = true;
  sun.shadow.mapSize.set(2048, 2048);
  sun.shadow.normalBias = 0.05;
  sun.shadow.radius = 4;
  Object.assign(sun.shadow.camera, { left: -8, right: 8, top: 8, bottom: -8, near: 1, far: 26 });
  const bulb = (colour: number, power: number, x: number, y: number, z: number) => {
    const light = new THREE.PointLight(colour, power, 0, 2);
    light.position.set(x, y, z);
    lights.add(light);
    return { light, power, colour };
  };
  const bulbs = [
    bulb(palette.light, 26, 0, height - 1, depth * 0.1),
    bulb(palette.light, 9, -width * 0.3, 1.9, -depth * 0.2),
    bulb(fire ? 0xff9a4a : palette.light, 9, 0, 1, -depth / 2 + 1.75),
  ];
  lights.add(hall, sun, sun.target);
  const tableLamp = hangTableLamp(shop);

  const beyond = drawBeyond(shop, look, floor.material);

  // Each wall disappears when the eye looks at its outer side.
  const outward: [x: number, y: number, z: number, distance: number][] = [
    [0, 0, -1, depth / 2],
    [-1, 0, 0, width / 2],
    [1, 0, 0, width / 2],
    [0, 0, 1, depth / 2],
    [0, 1, 0, height],
  ];

  function showLamps({ config, elapsed, table, game }: Frame) {
    const on = config.lampsEnabled !== false;
    const mood = moodOf(config.lightMood);
    const signature = !config.lightMood || config.lightMood === 'signature';
    const evening = signature && table ? eveningOf(game) : undefined;
    for (const [index, { light, power, colour }] of bulbs.entries()) {
      const flicker =
        fire && index === 2 ? 1 + Math.sin(elapsed * 11) * 0.06 + Math.sin(elapsed * 6.3) * 0.08 : 1;
      const share = on ? (evening?.bulbs[index] ?? 1) : 0;
      light.intensity = power * flicker * share;
      light.visible = share > 0;
      light.color.set(evening ? LAMP_GLOW : colour);
    }
    sun.visible = hall.visible = !evening;
    tableLamp.group.visible = Boolean(evening);
    if (evening) tableLamp.hang(table!, game, on);
    glow.emissiveIntensity = on ? 1.4 : 0.05;
    if (ember !== glow) ember.emissiveIntensity = on ? 1.8 : 0.05;
    sun.color.set(signature ? sky.sun : mood.key);
    sun.intensity = signature ? sky.sunPower : mood.keyPower * 0.7;
    hall.intensity = signature ? 0.9 : mood.skyPower * 1.6;
  }

  return {
    parts: [
      floor,
      ...groups,
      ...arches,
      focus,
      ...comfort,
      ...(look.lamps === 'tubes' ? [] : [lamps]),
      lights,
      tableLamp.group,
      beyond,
    ],
    ownLights: true,
    tick(frame) {
      showLamps(frame);
      const { eye, config, game } = frame;
      const cut = config.smartCutaway !== false && eye;
      groups.forEach((group, index) => {
        const [x, y, z, distance] = outward[index]!;
        group.visible = !cut || eye.x * x + eye.y * y + eye.z * z < distance - 0.05;
      });
      // Seen from above, nothing hangs over the cards, and the floor has no end.
      const above = game && eye !== undefined && eye.y > height - 0.05;
      if (above) groups[3]!.visible = false;
      lamps.visible = !above;
      beyond.visible = game;
    },
  };
}
