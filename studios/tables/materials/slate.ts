import { clouds } from './noise';
import { drawn, greys, type Painted } from './sheet';

/** Split slate: thin layers end in low steps. In greys, to be laid over the stone's own colour. */
export function paintSlate(): Painted {
  const layers = clouds(512, 512, 2, 4, 3);
  const dust = clouds(512, 512, 120, 200, 2);
  const steps = layers.map((layer) => {
    const place = layer * 7;
    const share = place - Math.floor(place);
    return (Math.floor(place) + Math.min(1, share * 6)) / 7;
  });
  return {
    colours: greys(
      steps.map((step, at) => 0.62 + step * 0.36 + (dust[at]! - 0.5) * 0.3),
      512,
    ),
    heights: greys(
      steps.map((step, at) => 0.3 + step * 0.4 + (dust[at]! - 0.5) * 0.05),
      512,
    ),
  };
}

/** A mat of rushes in two halves between sewn borders, in greys as above. */
export function paintTatami(): Painted {
  const rushes = clouds(1024, 512, 40, 170, 2);
  const heights = drawn(1024, 512, (ink) => {
    ink.fillStyle = '#999';
    ink.fillRect(0, 0, 1024, 512);
    for (let y = 0; y < 512; y += 4) {
      ink.fillStyle = '#444';
      ink.fillRect(0, y, 1024, 1);
    }
    for (let x = 0; x < 1024; x += 16) {
      ink.fillStyle = 'rgba(40,40,40,.5)';
      ink.fillRect(x, 0, 2, 512);
    }
  });
  const colours = greys(
    rushes.map((rush) => 0.85 + (rush - 0.5) * 0.55),
    1024,
  );
  const ink = colours.getContext('2d')!;
  ink.globalAlpha = 0.25;
  ink.globalCompositeOperation = 'multiply';
  ink.drawImage(heights, 0, 0);
  ink.globalCompositeOperation = 'source-over';
  ink.globalAlpha = 1;
  ink.fillStyle = '#2c3a34';
  for (const y of [0, 484]) ink.fillRect(0, y, 1024, 28);
  ink.fillRect(510, 0, 4, 512);
  return { colours, heights };
}
