/** A control rests while what it has asked for is under way. */
export async function resting(control: HTMLElement, task: () => unknown): Promise<void> {
  const button = control as HTMLButtonElement;
  button.disabled = true;
  try {
    await task();
  } finally {
    button.disabled = false;
  }
}
