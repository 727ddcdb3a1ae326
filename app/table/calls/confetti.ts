/*
 * Throws one burst of coloured pieces on a canvas of its own. The pieces are scattered once from
 * the seed; after that step runs frame by frame, adds the time that counts to elapsed and hands it
 * to paint, which moves and draws them. A pause holds elapsed still while frames go on being
 * requested. The canvas goes when elapsed reaches LIFE, or earlier through the returned stop.
 */
import { random } from '../../../shared/game/random';

const PIECES = 48;
const LIFE = 1400;
const FADE = 600;
const LONGEST_FRAME = 33;
const COLOURS = ['#f7b733', '#f0982a', '#fff6e3', '#8fe3b6', '#5b8def'];

function scatter(seed: number, width: number, height: number) {
  const source = { seed };
  const draw = () => random(source);
  // The order of the draws belongs to the picture: the same event always throws the same confetti.
  return Array.from({ length: PIECES }, () => ({
    x: width * (0.5 + (draw() - 0.5) * 0.24),
    y: height * 0.35,
    speedX: (draw() - 0.5) * 1.5 * width,
    speedY: -height * (0.3 + 0.6 * draw()),
    rotation: 6.3 * draw(),
    spin: (draw() - 0.5) * 14,
    width: 4 + 6 * draw(),
    height: 6 + 10 * draw(),
    colour: COLOURS[Math.floor(draw() * COLOURS.length)]!,
  }));
}

/** Throws confetti over the whole screen. The returned function takes it away before its time. */
export function animateConfetti(root: Element, seed: number, isPaused: () => boolean): () => void {
  const { innerWidth: width, innerHeight: height } = window;
  const density = Math.min(2, devicePixelRatio || 1);
  const canvas = document.createElement('canvas');
  canvas.className = 'confetti';
  canvas.width = width * density;
  canvas.height = height * density;
  const paper = canvas.getContext('2d');
  if (!paper) return () => {};
  root.append(canvas);

  const pieces = scatter(seed, width, height);
  let elapsed = 0;
  let last = performance.now();
  let frame = requestAnimationFrame(step);

  function step(now: number) {
    // The clock in last moves on during a pause too, so the pause is not made up for afterwards. A
    // frame that comes 200 ms late counts as 33 ms, which keeps pieces from jumping.
    const passed = isPaused() ? 0 : Math.min(LONGEST_FRAME, Math.max(0, now - last));
    last = now;
    elapsed += passed;
    if (elapsed >= LIFE) return stop();
    if (passed) paint(passed / 1000);
    frame = requestAnimationFrame(step);
  }

  function paint(seconds: number) {
    paper!.setTransform(density, 0, 0, density, 0, 0);
    // Needs the plain transform set just before: the last piece of the former frame left its own
    // rotation behind.
    paper!.clearRect(0, 0, width, height);
    // Opaque for the first 800 ms, then fading: at 1100 ms it is (1400 - 1100) / 600 = 0.5.
    paper!.globalAlpha = Math.min(1, (LIFE - elapsed) / FADE);
    for (const piece of pieces) {
      piece.x += piece.speedX * seconds;
      piece.y += piece.speedY * seconds;
      piece.speedY += 0.75 * height * seconds;
      piece.speedX *= 0.994;
      piece.rotation += piece.spin * seconds;
      const cos = Math.cos(piece.rotation) * density;
      const sin = Math.sin(piece.rotation) * density;
      paper!.setTransform(cos, sin, -sin, cos, piece.x * density, piece.y * density);
      paper!.fillStyle = piece.colour;
      paper!.fillRect(-piece.width / 2, -piece.height / 2, piece.width, piece.height);
    }
  }

  function stop() {
    cancelAnimationFrame(frame);
    canvas.remove();
  }
  return stop;
}
