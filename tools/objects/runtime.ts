/** One ES module without any import: it is loaded from a `blob:` address, where none could be found. */
export async function bundleRuntime(collection: string): Promise<string> {
  // Loaded only now: most builds find everything up to date.
  const { build } = await import('vite');
  const result = await build({
    configFile: false,
    logLevel: 'error',
    publicDir: false,
    build: {
      write: false,
      target: 'es2022',
      minify: true,
      lib: { entry: `objects/${collection.replace('atelier-', '')}/runtime.ts`, formats: ['es'] },
    },
  });
  const outputs = [result].flat().flatMap((bundle) => ('output' in bundle ? bundle.output : []));
  const [module, ...others] = outputs;
  if (module?.type !== 'chunk' || others.length || module.imports.length || module.dynamicImports.length) {
    throw new Error(`The runtime of ${collection} is not one module without imports`);
  }
  return module.code;
}
