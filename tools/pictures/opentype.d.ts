/**
 * Gives the compiler the few parts of opentype.js that the lettering calls; a call outside these
 * signatures fails type checking.
 */
declare module 'opentype.js' {
  interface Path {
    toPathData(decimals?: number): string;
  }
  interface Font {
    getPath(text: string, x: number, y: number, size: number): Path;
    getAdvanceWidth(text: string, size: number): number;
  }
  const opentype: { parse(data: ArrayBuffer): Font };
  export default opentype;
}
