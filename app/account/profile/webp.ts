/**
 * Encodes a picture for browsers whose canvas can't, Safari for one. The encoder compiles code, which the page's
 * own security policy forbids; a worker has a policy of its own.
 */
export async function encodeWebp(picture: ImageData, quality: number): Promise<string> {
  const worker = new Worker(new URL('./webp-worker.ts', import.meta.url), { type: 'module' });
  try {
    const bytes = await new Promise<ArrayBuffer | undefined>((resolve, reject) => {
      worker.onmessage = ({ data }) => resolve(data);
      worker.onerror = reject;
      worker.postMessage([picture, quality * 100]);
    });
    if (!bytes) throw new Error('The encoder has failed');
    return await dataAddress(new Blob([bytes], { type: 'image/webp' }));
  } catch {
    throw new Error('La photo n’a pas pu être préparée. Vérifiez votre connexion, puis réessayez.');
  } finally {
    worker.terminate();
  }
}

const dataAddress = (file: Blob) =>
  new Promise<string>((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(reader.result as string);
    reader.onerror = reject;
    reader.readAsDataURL(file);
  });
