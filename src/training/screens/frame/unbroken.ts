const firm = "\u00a0";

/**
 * Keeps values whole where a line ends: lists break only between their parts, sentences not between a number and its
 * unit.
 */
export const unbroken = (text: string): string =>
  text.includes(" · ")
    ? text
        .split(" · ")
        .map((part) => part.replaceAll(" ", firm))
        .join(`${firm}· `)
    : text.replace(/(\d) (?=(?:W|s|min|%)(?!\w))/g, `$1${firm}`);
