import { html, type Markup, nothing } from '../../../shared/markup';

/** One of the pictures that the page keeps; without it its place stays empty. */
export function storedPicture(id: string, style = 'portrait', description = ''): Markup {
  const picture = document.getElementById(id) as HTMLImageElement | null;
  return html`<span class="${style}">${picture ? html`<img src="${picture.src}" alt="${description}" />` : nothing}</span>`;
}
