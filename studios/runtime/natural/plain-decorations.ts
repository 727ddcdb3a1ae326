/*
 * Builds decorations from plain boxes, bars and turned shapes. plainDecoration makes a named group
 * and the wood and brass for it, looks up the maker of the kind and lets it add its parts to that
 * group. Makers return nothing; the group is their only result. A kind without a maker gives back
 * the group empty, so the caller receives an object either way.
 */
import * as THREE from 'three';
import { ROOM_LAYER } from '../natural-context';
import type { RoomBuild } from './build-record';
import type { DecorationKind } from './configuration';
import { plant } from './plants';
import { bar, box, rounded } from './primitives';

// What stands for a decoration whose model is not known here, such as one of the object library.

const standard = (color: string, roughness: number, more: THREE.MeshStandardMaterialParameters = {}) =>
  new THREE.MeshStandardMaterial({ color, roughness, ...more });

interface Tools {
  build: RoomBuild;
  item: THREE.Group;
  wood: THREE.Material;
  brass: THREE.Material;
}

function add(item: THREE.Group, geometry: THREE.BufferGeometry, material: THREE.Material, y: number, z = 0) {
  const mesh = new THREE.Mesh(geometry, material);
  mesh.position.set(0, y, z);
  mesh.castShadow = mesh.receiveShadow = true;
  item.add(mesh);
}

function floorlamp({ build, item, brass }: Tools) {
  const night = build.config.timeOfDay === 'night';
  add(item, new THREE.CylinderGeometry(0.36, 0.4, 0.09, 32), brass, 0.06);
  bar(item, [0, 0.08, 0], [0, 2.65, 0], 0.028, brass);
  const shade = new THREE.MeshPhysicalMaterial({
    color: '#d5c6a8',
    roughness: 0.85,
    side: THREE.DoubleSide,
    emissive: new THREE.Color('#ffc486'),
    emissiveIntensity: night ? 0.34 : 0.02,
  });
  // The shade is open at both ends, hence the double-sided material. It reaches from 2.21 to 2.89
  // and so surrounds the end of the pole at 2.65 and the light at 2.3.
  add(item, new THREE.CylinderGeometry(0.3, 0.52, 0.68, 40, 1, true), shade, 2.55);
  const light = new THREE.PointLight('#ffca86', night ? 2.1 : 0.12, 13, 1.5);
  light.position.y = 2.3;
  // A light shines only for cameras that share its layer, and settle in room.ts sets the layer of
  // meshes alone.
  light.layers.set(ROOM_LAYER);
  item.add(light);
}

function sideboard({ item, wood, brass }: Tools) {
  rounded(item, 2.5, 1.05, 0.68, 0.04, wood, 0, 0.76, 0);
  for (const x of [-1.03, 1.03])
    for (const z of [-0.23, 0.23]) bar(item, [x, 0.04, z], [x, 0.3, z], 0.035, wood, 0.05);
  for (const x of [-0.62, 0.62]) {
    box(item, 1.19, 0.88, 0.025, wood, x, 0.78, 0.36);
    bar(item, [x - 0.11, 0.85, 0.39], [x + 0.11, 0.85, 0.39], 0.012, brass);
  }
}

function vase({ item, wood }: Tools) {
  rounded(item, 0.65, 0.06, 0.65, 0.08, wood, 0, 0.92, 0);
  for (const x of [-0.22, 0.22])
    for (const z of [-0.22, 0.22]) bar(item, [x, 0.02, z], [x, 0.9, z], 0.025, wood);
  const outline = [
    [0.11, 0],
    [0.15, 0.03],
    [0.22, 0.18],
    [0.24, 0.34],
    [0.18, 0.53],
    [0.1, 0.66],
    [0.1, 0.74],
  ].map(([radius, height]) => new THREE.Vector2(radius, height));
  const glaze = new THREE.MeshPhysicalMaterial({
    color: '#c2b7a0',
    roughness: 0.25,
    clearcoat: 0.55,
    side: THREE.DoubleSide,
  });
  add(item, new THREE.LatheGeometry(outline, 40), glaze, 0.96);
}

function books({ item }: Tools) {
  const paper = standard('#cac0a4', 1);
  // A book reaches from -0.006, under its lower cover, to 0.076, on top of the upper one. Steps of
  // 0.082 therefore lay the next one on it without a gap. The turns run from -0.165 to 0.165.
  for (const [i, colour] of ['#5d4939', '#2e5148', '#a58c61', '#68463e'].entries()) {
    const book = new THREE.Group();
    book.position.y = 0.082 * i;
    book.rotation.y = 0.11 * (i - 1.5);
    item.add(book);
    const cover = standard(colour, 0.8);
    box(book, 0.66, 0.065, 0.44, paper, 0, 0.035);
    for (const height of [0, 0.07]) box(book, 0.7, 0.012, 0.46, cover, 0, height);
    box(book, 0.018, 0.08, 0.46, cover, -0.34, 0.035);
  }
}

function frame({ build, item, wood }: Tools) {
  box(item, 1.15, 1.6, 0.055, wood);
  box(item, 0.99, 1.42, 0.012, standard('#c8bfa5', 0.9), 0, 0, 0.04);
  // This material ignores the lamps, and the day picture is used at every hour; without that
  // picture the sheet is plain white.
  const picture = new THREE.MeshBasicMaterial({ map: build.resources.panoramas.day ?? null });
  add(item, new THREE.PlaneGeometry(0.84, 0.64), picture, 0.05, 0.051);
}

const MAKERS: Partial<Record<DecorationKind, (tools: Tools) => void>> = {
  plant: ({ build, item }) => {
    // In a room with architecture the group stays empty. Otherwise the plant has its place, -5 and
    // 1.8, inside the group, so moving the group shifts it from there.
    if (!build.hasArchitecture) plant(build, item, -5, 1.8, 1.05);
  },
  floorlamp,
  sideboard,
  vase,
  books,
  frame,
};

export function plainDecoration(build: RoomBuild, kind: DecorationKind): THREE.Group {
  const item = new THREE.Group();
  item.name = `Décoration · ${kind}`;
  item.userData.decoration = kind;
  MAKERS[kind]?.({
    build,
    item,
    wood: build.material('#806247', 'wood'),
    brass: standard('#a28b54', 0.38, { metalness: 0.72 }),
  });
  return item;
}
