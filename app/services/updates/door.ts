/** New versions can wait: their client comes after the first render. */
export function startUpdates(): void {
  import('./start').then(
    (updates) => updates.startUpdates(),
    () => {},
  );
}
