/** A file's lines with one space between them: see tools/joined-lines.ts. */
declare module '*?joined' {
  const text: string;
  export default text;
}
