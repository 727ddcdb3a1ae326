/*
 * Each row plays two taps, the first on `reclaim`, and checks the verdict on the second.
 */
import { expect, it } from 'vitest';
import { isStrayTap } from './stray-taps';

const touch = { pointerType: 'touch', detail: 1, clientX: 200, clientY: 800 };
const mouse = { pointerType: 'mouse', detail: 1, clientX: 200, clientY: 800 };
/**
 * `isStrayTap` remembers the last tap from row to row. Steps of 10,000 ms keep each first tap far
 * outside its 400 ms window.
 */
let start = 0;

it.each([
  ['a second tap on what came under the finger', touch, { timeStamp: 150 }, 'draw', true],
  ['a second tap on the same button', touch, { timeStamp: 150 }, 'reclaim', false],
  ['a quick tap elsewhere', touch, { timeStamp: 150, clientX: 60 }, 'draw', false],
  ['a tap after a look at the page', touch, { timeStamp: 600 }, 'draw', false],
  ['a double click', mouse, { timeStamp: 150, detail: 2 }, 'draw', true],
  ['two quick clicks that the browser counts singly', mouse, { timeStamp: 150 }, 'draw', false],
  ['the Enter key', touch, { timeStamp: 150, detail: 0, pointerType: '' }, 'draw', false],
])('%s', (_, first, change, request, isStray) => {
  start += 10_000;
  const timeStamp = start + change.timeStamp;
  expect(isStrayTap({ ...first, timeStamp: start }, 'reclaim')).toBe(false);
  // The row's changes override the first tap: `clientX: 60` lies 140 pixels from 200, beyond the
  // limit of 24.
  expect(isStrayTap({ ...first, ...change, timeStamp }, request)).toBe(isStray);
});
