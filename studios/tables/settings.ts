/*
 * Gives the pages their shared handling of sliders and switches. A switch flips its flag on
 * `page`, carries it over to the scene and then lights its button, so the flag decides and the
 * button follows. `offerSwitches` puts these functions on `page`, where the buttons look them up
 * by name.
 */
import { page } from '../page';
import { find, mark, write } from './panels';
import { materialsOf } from './worn';

/**
 * The slider has to exist: a missing one throws here, whereas a missing label beside it is passed
 * over by `write`.
 */
const sliderValue = (name: string) => Number((find(`slider-${name}`) as HTMLInputElement).value);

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

export function applyWireframeState(on: boolean): void {
  // Not every kind of material can be drawn as wires, so the property is looked for before it is
  // set.
  for (const material of materialsOf(page.rootTableGroup))
    if ('wireframe' in material) material.wireframe = on;
}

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
    // The flag counts even before the particles are built.
    if (page.particleSystem) page.particleSystem.visible = page.showParticles;
    mark('particles', page.showParticles);
  };
  page.toggleWireframe = () => {
    page.isWireframe = !page.isWireframe;
    applyWireframeState(page.isWireframe);
    mark('wireframe', page.isWireframe);
  };
}
