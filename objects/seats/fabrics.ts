import { css } from '../kit/canvas';
import { cloth, type Surface } from '../kit/surfaces';

/** Soft clouds where the nap was stroked one way or the other. */
export const velvet: Surface = (ink, size, colour, random) => {
  ink.fillStyle = css(colour);
  ink.fillRect(0, 0, size, size);
  for (let index = 0; index < 70; index++) {
    const [x, y, radius] = [random() * size, random() * size, size * (0.05 + random() * 0.12)];
    const shade = random() < 0.5 ? '0,0,0' : '255,255,255';
    const cloud = ink.createRadialGradient(x, y, 0, x, y, radius);
    cloud.addColorStop(0, `rgba(${shade},.07)`);
    cloud.addColorStop(1, `rgba(${shade},0)`);
    ink.fillStyle = cloud;
    ink.fillRect(x - radius, y - radius, radius * 2, radius * 2);
  }
  for (let index = 0; index < 2600; index++) {
    ink.fillStyle = random() < 0.5 ? 'rgba(0,0,0,.07)' : 'rgba(255,255,255,.05)';
    ink.fillRect(random() * size, random() * size, 1, 2 + random() * 3);
  }
};

/** Fine creases that cross each other, and wear that makes the middle of each scale lighter. */
export const leather: Surface = (ink, size, colour, random) => {
  velvet(ink, size, colour, random);
  ink.lineWidth = 1;
  for (let index = 0; index < 900; index++) {
    let [x, y] = [random() * size, random() * size];
    ink.strokeStyle = random() < 0.65 ? 'rgba(20,8,0,.1)' : 'rgba(255,235,205,.06)';
    ink.beginPath();
    ink.moveTo(x, y);
    for (let step = 0; step < 3; step++) {
      x += (random() - 0.5) * size * 0.02;
      y += (random() - 0.5) * size * 0.02;
      ink.lineTo(x, y);
    }
    ink.stroke();
  }
};

/** Bands of another colour woven in, so many to the metre, and across each other in a check. */
export const banded =
  (band: string, count: number, { crossed = true, share = 0.5 } = {}): Surface =>
  (ink, size, colour, random) => {
    cloth(ink, size, colour, random);
    ink.fillStyle = band;
    const step = size / count;
    for (let at = 0; at < size; at += step) {
      ink.fillRect(at, 0, step * share, size);
      if (crossed) ink.fillRect(0, at, size, step * share);
    }
  };

/** Twisted strands side by side, each a little lighter or darker than the next. */
export const straw: Surface = (ink, size, colour, random) => {
  ink.fillStyle = css(colour);
  ink.fillRect(0, 0, size, size);
  const strand = size / 56;
  for (let y = 0; y < size; y += strand) {
    ink.fillStyle =
      random() < 0.5 ? `rgba(70,40,0,${random() * 0.2})` : `rgba(255,245,210,${random() * 0.25})`;
    ink.fillRect(0, y, size, strand);
    ink.fillStyle = 'rgba(60,34,8,.42)';
    ink.fillRect(0, y, size, strand * 0.22);
    ink.strokeStyle = 'rgba(60,34,8,.16)';
    for (let x = random() * strand; x < size; x += strand * 1.6) {
      ink.beginPath();
      ink.moveTo(x, y);
      ink.lineTo(x + strand * 0.9, y + strand);
      ink.stroke();
    }
  }
};
