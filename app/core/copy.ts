/** Copies what is selected: the way that is left to a page over plain HTTP. */
function copySelected(text: string): boolean {
  const holder = document.createElement('span');
  holder.textContent = text;
  holder.style.cssText = 'position: fixed; white-space: pre; user-select: text; -webkit-user-select: text';
  document.body.append(holder);
  const selection = getSelection()!;
  selection.selectAllChildren(holder);
  const isCopied = document.execCommand('copy');
  selection.removeAllRanges();
  holder.remove();
  return isCopied;
}

/** Whether the text has reached the clipboard. */
export async function copyText(text: string): Promise<boolean> {
  try {
    await navigator.clipboard.writeText(text);
    return true;
  } catch {
    return copySelected(text);
  }
}
