import { native, nativeCall } from '../core/native';

/** Hands the player a record as a file: through the Android shell, or as a download. */
export async function saveFile(name: string, record: object): Promise<void> {
  const text = JSON.stringify(record, null, 2);
  if (native) {
    await nativeCall('exportLocal', { text });
    return;
  }
  const link = document.createElement('a');
  link.href = URL.createObjectURL(new Blob([text], { type: 'application/json' }));
  link.download = name;
  link.click();
  setTimeout(() => URL.revokeObjectURL(link.href), 1000);
}
