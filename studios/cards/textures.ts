import { CanvasTexture, sRGBEncoding } from 'three';
import type { CardTier } from '../../shared/catalog-tiers';
import type { SpecialCard } from './specials';

/** Cards are drawn in these units; the picture itself is finer. */
const WIDTH = 256;
const HEIGHT = 384;
const DENSITY = 4;

type Ink = CanvasRenderingContext2D;

function paint(draw: (ink: Ink) => void): CanvasTexture {
  const canvas = document.createElement('canvas');
  canvas.width = WIDTH * DENSITY;
  canvas.height = HEIGHT * DENSITY;
  const ink = canvas.getContext('2d')!;
  ink.scale(DENSITY, DENSITY);
  ink.textAlign = 'center';
  draw(ink);
  const texture = new CanvasTexture(canvas);
  texture.encoding = sRGBEncoding;
  texture.anisotropy = 4;
  return texture;
}

function frame(ink: Ink, inset: number, width: number, colour: string): void {
  ink.strokeStyle = colour;
  ink.lineWidth = width;
  ink.strokeRect(inset, inset, WIDTH - 2 * inset, HEIGHT - 2 * inset);
}

/** A text on the middle line; one that is too long for the frame is set smaller. */
function write(ink: Ink, text: string, y: number, size: number): void {
  const letters = (height: number) => `bold ${height}px Inter, sans-serif`;
  const most = 188;
  ink.font = letters(size);
  const { width } = ink.measureText(text);
  if (width > most) ink.font = letters((size * most) / width);
  ink.fillText(text, WIDTH / 2, y);
}

// Drawn, because a sign of a colour font keeps its own colours and looks different on every device. 100 units wide.
const CROWN = 'M12 30 32 52 50 18 68 52 88 30 80 76H20ZM20 83H80V92H20Z';
const BOLT = 'M60 4 20 56H46L38 96 82 40H55Z';
const JOKER =
  'M28 4H72A10 10 0 0 1 82 14V86A10 10 0 0 1 72 96H28A10 10 0 0 1 18 86V14A10 10 0 0 1 28 4ZM50 24 43 43 23 44 39 56 33 76 50 64 67 76 61 56 77 44 57 43Z';

const SIGNS: Record<number, string> = { 4: BOLT, 5: CROWN };
const BRANDS: Record<number, string> = { 1: 'FREE', 5: '24K GOLD' };
const SIGN_SIZE = 46;
/** The ground of the special cards' pictures. */
const PAPER = '#fff8e8';
/** Where they have their letter; the queen's headdress comes close to hers. */
const LETTER = 'M10 10H96V113H10Z';
const BESIDE_HEADDRESS = 'M10 10H96V92L80 113H10Z';

/** Light falls on the middle, and a fine weave runs through the whole field. */
function weave(ink: Ink, { backPattern }: CardTier): void {
  const light = ink.createRadialGradient(128, 170, 20, 128, 192, 220);
  light.addColorStop(0, 'rgba(255, 255, 255, 0.16)');
  light.addColorStop(0.55, 'rgba(255, 255, 255, 0)');
  light.addColorStop(1, 'rgba(0, 0, 0, 0.28)');
  ink.fillStyle = light;
  ink.fillRect(0, 0, WIDTH, HEIGHT);

  ink.save();
  ink.beginPath();
  ink.rect(26, 26, WIDTH - 52, HEIGHT - 52);
  ink.clip();
  ink.globalAlpha = 0.14;
  ink.strokeStyle = backPattern;
  ink.lineWidth = 0.8;
  ink.beginPath();
  for (let at = -HEIGHT; at < WIDTH + HEIGHT; at += 16) {
    ink.moveTo(at, 0);
    ink.lineTo(at + HEIGHT, HEIGHT);
    ink.moveTo(at, 0);
    ink.lineTo(at - HEIGHT, HEIGHT);
  }
  ink.stroke();
  ink.restore();
}

function drawBack(ink: Ink, tier: CardTier): void {
  const { backBg, boxTrim, backPattern, rankNum } = tier;
  ink.fillStyle = backBg;
  ink.fillRect(0, 0, WIDTH, HEIGHT);
  weave(ink, tier);
  frame(ink, 10, 12, boxTrim);
  frame(ink, 24, 4, backPattern);

  const [x, y] = [WIDTH / 2, HEIGHT / 2];
  const squares = 4 * rankNum;
  ink.lineWidth = 2;
  for (let turn = 1; turn <= squares; turn++) {
    ink.save();
    ink.translate(x, y);
    ink.rotate((turn / squares) * 2 * Math.PI);
    ink.strokeRect(-42, -42, 84, 84);
    ink.restore();
  }

  ink.fillStyle = backPattern;
  write(ink, BRANDS[rankNum] ?? 'KORVANE', 62, 26);
  write(ink, '54 CARTES OFFICIELLES', 335, 18);
  ink.translate(x - SIGN_SIZE / 2, y - SIGN_SIZE / 2);
  ink.scale(SIGN_SIZE / 100, SIGN_SIZE / 100);
  ink.fill(new Path2D(SIGNS[rankNum] ?? JOKER), 'evenodd');
}

function drawFront(ink: Ink, { imgId, rank, suit }: SpecialCard, { edgeColor, backPattern }: CardTier): void {
  ink.fillStyle = '#0F172A';
  ink.fillRect(0, 0, WIDTH, HEIGHT);
  const artwork = document.getElementById(imgId) as HTMLImageElement | null;
  if (artwork?.complete && artwork.naturalWidth) {
    ink.drawImage(artwork, 6, 6, 244, 372);
    // The badge takes the place of the picture's own letter, which is larger and would stick out from under it.
    ink.fillStyle = PAPER;
    ink.fill(new Path2D(rank === 'D' ? BESIDE_HEADDRESS : LETTER));
  }
  frame(ink, 5, 10, edgeColor);
  ink.fillStyle = 'rgba(15, 23, 42, 0.86)';
  ink.fillRect(14, 14, 62, 54);
  ink.lineWidth = 2;
  ink.strokeRect(14, 14, 62, 54);
  ink.textBaseline = 'middle';
  for (const [text, y, size, colour] of [
    [rank, 32, 20, '#FFFFFF'],
    [suit, 55, 18, backPattern],
  ] as const) {
    ink.fillStyle = colour;
    ink.font = `bold ${size}px Inter, sans-serif`;
    ink.fillText(text, 45, y, 54);
  }
}

/** They live as long as the page. */
const backs = new Map<string, CanvasTexture>();
const fronts = new Map<string, CanvasTexture>();

function cached(made: Map<string, CanvasTexture>, key: string, draw: (ink: Ink) => void): CanvasTexture {
  const texture = made.get(key) ?? paint(draw);
  made.set(key, texture);
  return texture;
}

export const getTierBackAndBoxTextures = (tier: CardTier): CanvasTexture =>
  cached(backs, tier.id, (ink) => drawBack(ink, tier));

export const getSpecialCardFrontTexture = (card: SpecialCard, tier: CardTier): CanvasTexture =>
  cached(fronts, `${card.id}_${tier.id}`, (ink) => drawFront(ink, card, tier));
