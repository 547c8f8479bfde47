let isShort = false;

/**
 * Whether models are drawn only near by, so that lighter and fewer ones will do. Set by the vegetation, which follows
 * the chosen quality.
 */
export const shortModelRange = (): boolean => isShort;
export function setShortModelRange(short: boolean): void {
  isShort = short;
}
