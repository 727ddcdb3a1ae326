/*
 * Runs a page that sets a 3D model beside its reference picture. The address names the model;
 * `findModel` looks it up in a catalogue and fills the picker, then `compare` shows the picture,
 * loads the GLB file and hands it to the stage. Measurements of the model end up as JSON in the
 * facts element. The stage may be missing when 3D is not available, and the picture is then shown
 * alone.
 */
import { Mesh } from 'three';
import { loadModelFile } from '../room3d/model-file';
import type { ReferenceModelItem, ReferenceModelManifest } from '../room3d/model-manifest';
import { openStage } from './stage';

const NAMES: Record<string, string> = {
  'mascot-classic': 'Pimlo',
  'mascot-classic-correction': 'Pimlo · essai de correction',
  'mascot-mint': 'Pimlo Menthe',
  'mascot-royal': 'Pimlo Royal',
  'mascot-gala': 'Pimlo Gala',
  'table-home': 'Table du salon',
  'chair-club': 'Fauteuil Club',
  'chair-royal': 'Fauteuil Minuit',
  'object-lamp': 'Lampe',
  'object-plant': 'Plante',
  'object-hourglass': 'Sablier',
  'object-robot': 'Compagnon robot',
};
const nameOf = (id: string) => NAMES[id] ?? id;

/**
 * A missing parameter falls back to the classic mascot, but an empty one stays an empty string and
 * fails the check below.
 */
const wanted = new URLSearchParams(location.search).get('model') ?? 'mascot-classic';
if (!/^[a-z0-9_-]+$/.test(wanted)) throw new Error('Nom du modèle invalide.');

/**
 * The cast hides a possible null, so the page must contain each id asked for here.
 */
const find = <E extends HTMLElement>(id: string) => document.getElementById(id) as E;
const [status, facts] = [find('status'), find('facts')];

/** Nothing where the browser draws no 3D. */
function openIfPossible(): ReturnType<typeof openStage> | undefined {
  try {
    // three throws when it cannot get a WebGL context.
    return openStage(find('stage'));
  } catch {
    return undefined;
  }
}
const stage = openIfPossible();
for (const button of document.querySelectorAll<HTMLButtonElement>('[data-angle]')) {
  button.disabled = !stage;
  button.addEventListener('click', () => stage?.angle(button.dataset.angle));
}

async function findModel(): Promise<ReferenceModelItem> {
  const reply = await fetch('assets/models/review-models.json', { cache: 'no-store' });
  if (!reply.ok) throw new Error('Catalogue de comparaison indisponible.');
  const { models }: ReferenceModelManifest = await reply.json();
  // The list is filled before the wanted model is looked up, so an unknown id still leaves the
  // visitor a choice.
  const options = models.map(({ id }) => new Option(nameOf(id), id, id === wanted, id === wanted));
  find('model').replaceChildren(...options);
  const model = models.find(({ id }) => id === wanted);
  if (!model) throw new Error('Ce modèle n’est pas encore disponible pour comparaison.');
  // The names allow neither dots nor slashes before the ending, so a catalogue entry cannot point
  // to another folder or host.
  const isLocal =
    /^assets\/models\/[a-z0-9_-]+\.glb$/.test(model.file) &&
    /^assets\/references\/[a-z0-9_-]+\.webp$/.test(model.referenceFile);
  if (!isLocal) throw new Error('Chemin de comparaison invalide.');
  return model;
}

async function compare(): Promise<void> {
  const { id, file, referenceFile, sha256, bytes, originalBytes } = await findModel();
  const source = find<HTMLImageElement>('source');
  // Set before the stage is checked, because the picture needs no 3D.
  source.src = referenceFile;
  source.alt = `Image originale : ${nameOf(id)}`;
  if (!stage) {
    status.textContent =
      'Ce navigateur n’affiche pas la 3D : seule l’image d’origine peut être montrée. Essayez un autre navigateur ou activez l’accélération graphique.';
    return;
  }
  // The hash in the address changes with the file, so a cached older model is not reused.
  const { scene, parser } = await loadModelFile(`${file}?v=${sha256}`);
  const sides = stage.show(scene);
  let meshes = 0;
  let triangles = 0;
  scene.traverse((part) => {
    if (!(part instanceof Mesh)) return;
    const { index, attributes } = part.geometry;
    meshes++;
    // Three corners make a triangle, and an index counts shared corners again: a box with 36
    // indices has 12 triangles though it stores fewer points.
    triangles += (index ?? attributes.position!).count / 3;
  });
  // Rounds to two decimals: 1,234,567 bytes become 123 hundredths, so 1.23.
  const megabytes = (size: number) => Math.round(size / 10_000) / 100;
  status.textContent =
    'Version de travail : examinez la ressemblance et les éventuels défauts des contours. Aucun modèle n’est déclaré approuvé.';
  facts.textContent = JSON.stringify(
    {
      meshes,
      triangles: Math.round(triangles),
      sizeMB: megabytes(bytes),
      originalSizeMB: megabytes(originalBytes),
      dimensions: sides.toArray(),
      extensions: parser.json.extensionsUsed ?? [],
    },
    null,
    2,
  );
}

// No waiting at this level: the bundler would then cut the application into smaller pieces as well.
void compare()
  .catch((error: Error) => {
    // The error ends here, so the `then` below still starts the stage, which shows an empty
    // background if no model arrived.
    status.textContent =
      'Le fichier GLB de ce modèle n’est pas encore disponible. Aucune image plate ne le remplace.';
    facts.textContent = error.message;
  })
  .then(() => stage?.start());
