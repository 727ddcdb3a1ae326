/**
 * A text with what players have said in it. That neither steers the terminal nor turns a line around, and each further
 * line of it is marked: none can pass for a line of ours, which somebody may copy into a file.
 */
export const quoting = (parts: TemplateStringsArray, ...said: unknown[]): string => {
  const tame = said.map((text) =>
    String(text)
      .replace(/[^\P{Cc}\n]|\p{Bidi_Control}/gu, '')
      .replaceAll('\n', '\n| '),
  );
  return String.raw({ raw: parts }, ...tame);
};
