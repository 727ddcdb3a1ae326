import type { Material } from 'three';
import type { Frame, Piece } from '../kit/furnishing';
import { moodOf } from '../kit/light';
import type { Palette } from '../kit/model';
import type { Workshop } from '../kit/workshop';
import { eveningOf, hangTableLamp, LAMP_GLOW } from './evening-light';
import { gameTable } from './furniture';
import { LAMPS } from './lamps';
import type { RoomLook, Site } from './look';
import { outsideMaterial } from './outlook';
import { drawBeyond, drawFloor, drawShell } from './shell';

const SUNS: Record<RoomLook['sky'], { colour: number; power: number }> = {
  day: { colour: 0xfff0d6, power: 2.6 },
  dusk: { colour: 0xffb673, power: 2 },
  night: { colour: 0xa9bcff, power: 0.9 },
};

/** What is left of the colours outside: nobody sits by lamplight while the sun is high in the window. */
const FULL = [1, 1, 1] as const;
const DUSK = [0.72, 0.62, 0.8] as const;
const MOONLIGHT = [0.2, 0.27, 0.55] as const;

export function drawRoom(shop: Workshop, look: RoomLook, palette: Palette, alone: boolean): Piece {
  const { THREE, part, paint } = shop;
  const { width, depth, height, fire } = look;
  const round = look.shape === 'circle';
  const floor = drawFloor(shop, look, palette);
  const outside = outsideMaterial(shop, look);
  const { groups, paints } = drawShell(shop, look, palette, outside);
  const daylight = outside.color.clone();
  const glow = paint(palette.light, { glow: 1.4, rough: 0.6 });
  const ember = fire ? paint(0xff8a3c, { glow: 1.8 }) : glow;

  const dyes = new Map<string, Material>();
  const site: Site = {
    ...shop,
    ...{ look, palette, glow, ember, ...paints },
    walls: { back: groups[0]!, left: groups[1]!, right: groups[2]!, ceiling: groups[4]! },
    back: -depth / 2 + 0.16,
    side: width / 2 - 0.16,
    dye(colour, rough = 0.75, metal = 0) {
      const key = [colour, rough, metal].join();
      if (!dyes.has(key)) dyes.set(key, paint(colour, { rough, metal }));
      return dyes.get(key)!;
    },
  };
  const furniture = look.furnish(site);
  const rug = furniture.find(({ userData }) => userData.underTable);
  const lamps = part(
    'Lampes',
    // Over a seated player's head, however low the eaves are.
    ...LAMPS[look.lamps](shop, paints.metal, glow, Math.max(2.75, height), width * (round ? 0.75 : 1), depth),
  );
  // Tubes are built into the ceiling; all other lamps look well without it.
  if (look.lamps === 'tubes') groups[4]!.add(lamps);
  if (alone) furniture.push(gameTable(site));
  // The sun comes in at the open front and the lamp hangs inside: walls, floor and lamps throw no shadow that one sees.
  for (const still of [floor, lamps, ...(round ? [] : groups.slice(0, 3))])
    still.traverse((node) => {
      node.castShadow = false;
    });

  const sky = SUNS[look.sky];
  const lights = part('');
  lights.name = 'Lumières';
  const hall = new THREE.HemisphereLight(0xffffff, palette.wood, 1);
  const sun = new THREE.DirectionalLight(sky.colour, sky.power);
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
    // Never so low that it would bleach the table.
    bulb(palette.light, 26, 0, Math.max(2.05, height - 1), depth * 0.1),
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
    // At night the moon stands where the sun was, and the lamps burn low.
    const moonlit = config.lightMood === 'night';
    for (const [index, { light, power, colour }] of bulbs.entries()) {
      const flicker =
        fire && index === 2 ? 1 + Math.sin(elapsed * 11) * 0.06 + Math.sin(elapsed * 6.3) * 0.08 : 1;
      const share = on ? (evening?.bulbs[index] ?? (moonlit ? 0.55 : 1)) : 0;
      light.intensity = power * flicker * share;
      light.visible = share > 0;
      light.color.set(evening || moonlit ? LAMP_GLOW : colour);
    }
    sun.visible = hall.visible = !evening;
    tableLamp.group.visible = Boolean(evening);
    if (evening) tableLamp.hang(table!, game, on);
    glow.emissiveIntensity = on ? 1.4 : 0.05;
    if (fire) ember.emissiveIntensity = on ? 1.8 : 0.05;
    sun.color.set(signature ? sky.colour : moonlit ? mood.fill : mood.key);
    hall.color.set(moonlit ? mood.fill : 0xffffff);
    const [red, green, blue] =
      look.sky === 'night' || look.outdoors ? FULL : moonlit ? MOONLIGHT : evening ? DUSK : FULL;
    outside.color.setRGB(daylight.r * red, daylight.g * green, daylight.b * blue);
    sun.intensity = signature ? sky.power : mood.keyPower * 0.7;
    hall.intensity = signature ? 0.9 : mood.skyPower * 1.6;
  }

  return {
    parts: [
      floor,
      ...groups,
      ...furniture,
      ...(look.lamps === 'tubes' ? [] : [lamps]),
      lights,
      tableLamp.group,
      beyond,
    ],
    ownLights: true,
    tick(frame) {
      showLamps(frame);
      const { eye, config, game, table } = frame;
      // A larger table stands further back, and takes its rug along; only a game, whose floor has no end, may push it out.
      if (table && rug) {
        const last = depth / 2 - (game ? 0 : rug.userData.underTable + 0.08);
        rug.position.set(table.at.x, rug.position.y, Math.min(table.at.z, last));
        rug.visible = !table.carpet;
      }
      const cut = config.smartCutaway !== false && eye;
      groups.forEach((group, index) => {
        const [x, y, z, distance] = outward[index]!;
        const stands = !cut || eye.x * x + eye.y * y + eye.z * z < distance - 0.05;
        // A room that is looked at on its own opens like a doll's house: hosts show its walls by their groups.
        if (alone) for (const child of group.children) child.visible = stands;
        else group.visible = stands;
      });
      // Seen from above, nothing hangs over the cards, and the floor has no end.
      const above = game && eye !== undefined && eye.y > height - 0.05;
      if (above) groups[3]!.visible = false;
      lamps.visible = !above;
      beyond.visible = game;
    },
  };
}
