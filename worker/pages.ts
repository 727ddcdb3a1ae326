import { asRecord } from '../shared/values';

declare const self: ServiceWorkerGlobalScope;

/** Whoever says nothing for so long is not waited for any more. */
const PATIENCE = 1800;

/** Frames, and the pages beside the application, know nothing of the game. */
const isApplication = ({ frameType, url }: WindowClient) =>
  frameType !== 'nested' && /\/(index\.html)?$/.test(new URL(url).pathname);

export const openPages = async (): Promise<WindowClient[]> => {
  const windows = await self.clients.matchAll({ type: 'window', includeUncontrolled: true });
  return (windows as WindowClient[]).filter(isApplication);
};

/** What a page or another worker answers to a question; an empty record when it says nothing. */
export function ask(
  whom: WindowClient | ServiceWorker,
  type: string,
  patience = PATIENCE,
): Promise<Record<string, unknown>> {
  return new Promise((resolve) => {
    const { port1, port2 } = new MessageChannel();
    port1.onmessage = ({ data }) => resolve(asRecord(data));
    setTimeout(resolve, patience, {});
    try {
      whom.postMessage({ type }, [port2]);
    } catch {
      resolve({});
    }
  });
}
