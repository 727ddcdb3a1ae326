/** A control can't be used again while its own request runs. */
export async function whileDisabled(control: HTMLElement, task: () => Promise<unknown>): Promise<void> {
  const button = control as HTMLButtonElement;
  button.disabled = true;
  try {
    await task();
  } finally {
    button.disabled = false;
  }
}
