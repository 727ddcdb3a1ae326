/** Says in place of a stage why it stays empty. The game needs none. */
export function tellWithout3D(container: HTMLElement): void {
  const notice = document.createElement('p');
  notice.className = 'without-3d';
  notice.textContent = 'La 3D ne s’affiche pas sur cet appareil. La partie continue sans elle.';
  container.prepend(notice);
}
