/*
 * Downloads the photos of other players and keeps their object addresses for drawing. A portrait
 * drawn before its photo is there carries data attributes; syncRemoteAvatars looks for those in
 * the document, so it has to run after the markup is in place. It fills what is already stored and
 * starts a download for the rest, which then fills the waiting portraits itself. One key ties
 * these steps together, so a change of server or session makes both stored and arriving photos
 * unusable.
 */
import { html } from '../../shared/markup';
import { fetchInTurn } from '../../shared/protocol/crowd';
import { on } from '../core/events';
import { currentSession, serverUrl } from '../core/server';
import { state } from '../core/state';
import { fetchWatched } from '../core/watched-stream';
import { element } from '../kit/fill';

const MOST_PHOTOS = 40;
const MOST_BYTES = 675_000;
const TIMEOUT = 10_000;

/** Addresses of downloaded photos, the oldest first. */
const photos = new Map<string, string>();
/**
 * Keys under way, so that several portraits of one player, or a second sync, share a single
 * request.
 */
const downloads = new Set<string>();

/** Server and own session belong to it: who may see a photo depends on both. */
const keyOf = (id: unknown, revision: unknown) =>
  [state.server, currentSession()?.id, id, revision].join(':');

export const remotePhoto = (id: unknown, revision: unknown): string | undefined =>
  photos.get(keyOf(id, revision));

/** Puts the photos of other players where a portrait waits for one, and fetches those that are missing. */
export function syncRemoteAvatars(): void {
  for (const portrait of document.querySelectorAll<HTMLElement>('[data-avatar-person]')) {
    const { avatarPerson: id = '', avatarRevision: revision = '' } = portrait.dataset;
    // Both values end up in a selector and the id in a request path, so anything but plain digits
    // of the expected form is skipped.
    if (!/^[0-9a-f]{32}$/.test(id) || !/^\d+$/.test(revision)) continue;
    const key = keyOf(id, revision);
    const photo = photos.get(key);
    if (photo) show(photo, portrait);
    else if (!downloads.has(key) && currentSession()) void download(key, id, revision);
  }
}

function show(photo: string, portrait: HTMLElement): void {
  if (portrait.querySelector('img')?.src !== photo)
    portrait.replaceChildren(element(html`<img src="${photo}" alt="">`));
}

async function download(key: string, id: string, revision: string): Promise<void> {
  downloads.add(key);
  try {
    const photo = await fetchPhoto(id);
    // The key is built anew after the wait: if server or session has changed since, it differs and
    // the photo is dropped.
    if (!photo || keyOf(id, revision) !== key) return;
    const address = URL.createObjectURL(photo);
    keep(key, address);
    // Searches the document again, as the page may have been redrawn during the download.
    const waiting = `[data-avatar-person="${id}"][data-avatar-revision="${revision}"]`;
    for (const portrait of document.querySelectorAll<HTMLElement>(waiting)) show(address, portrait);
  } catch {
    // The next drawing of the page tries again.
  } finally {
    downloads.delete(key);
  }
}

async function fetchPhoto(id: string): Promise<Blob | undefined> {
  const address = `${serverUrl()}/v1/profiles/${id}/avatar`;
  // The session exists here because syncRemoteAvatars checked it and nothing has been awaited
  // since.
  const headers = { Authorization: `Bearer ${currentSession()!.token}` };
  const response = await fetchInTurn(() => fetchWatched(address, { headers, cache: 'no-store' }, TIMEOUT));
  if (!response.ok || response.headers.get('Content-Type') !== 'image/webp') return undefined;
  const photo = await response.blob();
  return photo.size <= MOST_BYTES ? photo : undefined;
}

function keep(key: string, photo: string): void {
  photos.set(key, photo);
  // A Map keeps insertion order, so the first key is the oldest download. With 41 entries one
  // goes, which brings it back to 40.
  const [oldest] = photos.keys();
  if (photos.size > MOST_PHOTOS) forget(oldest!);
}

function forget(key: string): void {
  // Revoked before the entry is deleted, since the address is read from it; without revoking, the
  // browser would hold the image data.
  URL.revokeObjectURL(photos.get(key)!);
  photos.delete(key);
}

on('korvane-account-changed', () => {
  for (const key of photos.keys()) forget(key);
});
