import type { Material, Mesh, MeshStandardMaterial } from 'three';
import { page } from '../page';
import { find, mark, write } from './panels';

export const sliderValue = (name: string) => Number((find(`slider-${name}`) as HTMLInputElement).value);

export const twoDecimals = (value: number) => value.toFixed(2);
export const percent = (value: number) => `${Math.round(value * 100)}%`;

/** Reads a slider and writes its value beside it. */
export function readSlider(name: string, format: (value: number) => string): number {
  const value = sliderValue(name);
  write(`val-${name}`, format(value));
  return value;
}

export function listenToSliders(apply: () => void): void {
  for (const slider of document.querySelectorAll('input[type=range]'))
    slider.addEventListener('input', apply);
}

/** Each material of the tables once per mesh that wears it. */
export function forEachTableMaterial(change: (material: MeshStandardMaterial) => void): void {
  page.rootTableGroup?.traverse((node) => {
    const { material } = node as Mesh;
    if (!material) return;
    for (const one of ([] as Material[]).concat(material)) change(one as MeshStandardMaterial);
  });
}

export const applyWireframeState = (on: boolean) =>
  forEachTableMaterial((material) => {
    if ('wireframe' in material) material.wireframe = on;
  });

/** The switches that both pages have. */
export function offerSwitches(orbit: { speed: number; toast: string }): void {
  page.toggleAutoRotate = () => {
    if (!page.controls) return;
    page.controls.autoRotate = !page.controls.autoRotate;
    page.controls.autoRotateSpeed = orbit.speed;
    mark('autorotate', page.controls.autoRotate);
    if (page.controls.autoRotate) page.showToast(orbit.toast);
  };
  page.toggleParticles = () => {
    page.showParticles = !page.showParticles;
    if (page.particleSystem) page.particleSystem.visible = page.showParticles;
    mark('particles', page.showParticles);
  };
  page.toggleWireframe = () => {
    page.isWireframe = !page.isWireframe;
    applyWireframeState(page.isWireframe);
    mark('wireframe', page.isWireframe);
  };
}
