/*
 * Draws the small pictures of the library's objects. Backs are drawn with styles and legacy
 * objects have an image address at once, while the others start as a placeholder box when their
 * picture isn't ready. Each such drawing asks for one later scan of the page, which watches the
 * waiting boxes and loads a picture when its box comes near the window. The marks in a box's
 * dataset and the set of watched boxes keep a picture from being loaded twice at a time.
 */
import type { LibraryItem } from '../../../shared/object-registry';
import { html, icon, type Markup } from '../../kit';
import { element } from '../../kit/fill';
import { libraryThumbnail, prepareLibraryThumbnail } from '../../library/library';
import { collectionForItem, inspectThumbnail, kindOf } from './catalog';
import './picture.css';

/** The object alone, on whatever ground the screen brings. */
export function libraryImage(item: LibraryItem, { lazy = true } = {}): Markup {
  if (kindOf(item) === 'back') return backSwatch(item);
  if (item.legacy) {
    const address = inspectThumbnail(item);
    if (!address) return pending(item, 'Aperçu à préparer');
    return html`<img class="legacy-image" src="${address}" alt="${item.name}" decoding="async"${lazy && html` loading="lazy"`}>`;
  }
  // The markup returned below is not in the page yet, so the scan has to run later.
  scheduleThumbnails();
  const address = libraryThumbnail(item.id);
  return html`<span class="library-image" data-library-thumbnail="${item.id}"${
    address && html` data-thumbnail-ready="true"`
  }><img alt="${item.name}" decoding="async"${address ? html` src="${address}"` : html` hidden`}>${
    !address && pending(item, 'Préparation de l’aperçu')
  }</span>`;
}

const pending = (item: LibraryItem, text: string): Markup => notice(collectionForItem(item).icon, text);
const notice = (symbol: string, text: string): Markup =>
  html`<span class="object-preview-pending">${icon(symbol)}<small>${text}</small></span>`;

/** The pictures of the backs bear the letters themselves. */
export function backSwatch({
  name,
  color,
  accent,
  image,
}: Pick<LibraryItem, 'name' | 'color' | 'accent' | 'image'>): Markup {
  const picture = image && html`; background-image: url(assets/${image}.svg)`;
  return html`<span class="universe-back-swatch" role="img" aria-label="${name}" style="--back: ${color || '#174c4a'}; --accent: ${accent || '#d8be78'}${picture}">${!image && 'KV'}</span>`;
}

/** Boxes of the page that wait to come near the window, or for their picture. */
const watched = new Set<HTMLElement>();
let isQueued = false;
let observer: IntersectionObserver | undefined;

/** Looks through the page once what is being drawn now has been put there. */
export function scheduleThumbnails(): void {
  // Twenty pictures drawn in one go share a single scan.
  if (isQueued) return;
  isQueued = true;
  setTimeout(() => {
    isQueued = false;
    watchThumbnails();
  });
}

function watchThumbnails(): void {
  // The margin starts loading 200 pixels before a box comes into the window. Without
  // IntersectionObserver, observer stays undefined and the boxes load at once.
  observer ??=
    globalThis.IntersectionObserver && new IntersectionObserver(loadVisible, { rootMargin: '200px' });
  // Boxes that a new drawing has thrown away would otherwise be held in memory. Deleting from a
  // Set while walking through it is allowed.
  for (const box of watched) if (!box.isConnected) forget(box);
  const waiting = '[data-library-thumbnail]:not([data-thumbnail-ready], [data-thumbnail-loading])';
  for (const box of document.querySelectorAll<HTMLElement>(waiting)) {
    if (watched.has(box)) continue;
    watched.add(box);
    if (observer) observer.observe(box);
    else void loadThumbnail(box);
  }
}

function forget(box: HTMLElement): void {
  observer?.unobserve(box);
  watched.delete(box);
}

function loadVisible(entries: IntersectionObserverEntry[]): void {
  for (const { isIntersecting, target } of entries) {
    if (!isIntersecting) continue;
    // One load is enough. The box stays in watched until that load ends, so a scan in the meantime
    // doesn't observe it again.
    observer!.unobserve(target);
    void loadThumbnail(target as HTMLElement);
  }
}

export async function loadThumbnail(box: HTMLElement): Promise<void> {
  const { libraryThumbnail: id, thumbnailLoading } = box.dataset;
  // This return stands before the try, so a second call doesn't forget a box that the first is
  // still loading.
  if (!id || thumbnailLoading) return;
  box.dataset.thumbnailLoading = 'true';
  const notice = box.querySelector('.object-preview-pending');
  try {
    const address = await prepareLibraryThumbnail(id);
    // During the wait the box may have left the page or been given to another object, whose
    // picture this isn't.
    if (!address || !box.isConnected || box.dataset.libraryThumbnail !== id) return;
    const image = box.querySelector('img')!;
    image.src = address;
    image.hidden = false;
    notice?.remove();
    box.dataset.thumbnailReady = 'true';
  } catch {
    const text = box.isConnected && notice?.querySelector('small');
    if (text) text.textContent = 'Aperçu indisponible';
    // The next drawing of the page tries again.
    delete box.dataset.thumbnailLoading;
  } finally {
    // Also after a failure: only a box that is out of watched can be taken up by the next scan.
    forget(box);
  }
}

// Older pieces may name a picture that this version does not have.
document.addEventListener(
  'error',
  ({ target }) => {
    // Error events of images don't bubble; the document hears them only because it listens in the
    // capture phase.
    if (!(target instanceof HTMLImageElement) || !target.matches('.legacy-image')) return;
    target.replaceWith(element(notice('layers', 'Aperçu à préparer')));
  },
  true,
);
