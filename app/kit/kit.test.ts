/*
 * Checks the markup helpers by the exact text they return, with no page involved: escaping, icon
 * fallback, card names, robot personas and the choice marked in a list.
 */
import { expect, it } from 'vitest';
import { botAvatar, button, cardImage, html, icon, initials, label, options, smallCard } from './index';

const text = (content: unknown) => String(content);

it('never lets a name or an attribute become markup', () => {
  const name = '<img src=x onerror="a">';
  const drawn = text(button(name, 'kick', { attrs: html`data-player="${name}"` }));
  expect(drawn).not.toContain('<img');
  // The name holds two quotes of its own, so one left unescaped in the label or the attribute
  // would raise the count above eight.
  expect(drawn.match(/"/g)).toHaveLength(8);
  expect(text(botAvatar({ id: 'robot-1', name }))).not.toContain('<img');
});

it('draws a known icon for any name', () => {
  // Every object inherits `constructor`, so a plain lookup in the icon table would find a function
  // instead of falling back.
  expect(text(icon('constructor'))).toBe(text(icon('layers')));
  expect(text(icon('play'))).not.toBe(text(icon('layers')));
});

it('tells cards by their names', () => {
  const cards = [smallCard('Q', 'spades'), smallCard('JOKER', null, 'red'), smallCard('JOKER')];
  expect(cards.map(label)).toEqual(['Q♠', 'Joker rouge', 'Joker noir']);
  expect(text(cardImage(cards[0]!, 'small'))).toBe(
    '<img class="card-image small" src="assets/cards/spades-Q.webp" alt="Reine de pique" draggable="false">',
  );
});

it('gives a robot without a persona the one of its seat', () => {
  // The digits that end the id, 20 here, pick the persona; an avatar of its own goes before them.
  expect(text(botAvatar({ id: 'robot-20' }))).toContain('Emblème de Nova');
  expect(text(botAvatar({ id: 'robot-20', avatar: 'leo' }))).toContain('Emblème de Léo');
});

it('marks a choice by its number, and shortens names', () => {
  expect(text(options(['2', '4'], 4))).toBe(
    '<option value="2">2</option><option value="4" selected>4</option>',
  );
  // Spaces go before the cut, so two letters of the first word remain; an empty name gives J.
  expect([' awa diop ', ''].map(initials)).toEqual(['AW', 'J']);
});
