import { fileURLToPath } from 'node:url';
import { build, type Rolldown } from 'vite';

/** The page's own code in one piece, as a function of everything that a browser gives it. */
export async function pageCode(): Promise<string> {
  const built = (await build({
    configFile: false,
    root: fileURLToPath(new URL('../..', import.meta.url)),
    logLevel: 'silent',
    publicDir: false,
    define: { 'import.meta.url': '"http://localhost:3000/page.js"' },
    build: {
      write: false,
      minify: false,
      target: 'esnext',
      assetsInlineLimit: 0,
      modulePreload: false,
      reportCompressedSize: false,
      rolldownOptions: {
        input: fileURLToPath(new URL('player.ts', import.meta.url)),
        output: { format: 'iife', codeSplitting: false },
      },
    },
  })) as Rolldown.RolldownOutput;
  const page = built.output.find((file) => file.type === 'chunk')!;
  return page.code;
}
