let isShort = false;

/** Whether models are drawn only near by, so that lighter and fewer ones will do. The plants say so, which follow the quality. */
export const shortModelRange = (): boolean => isShort;
export function setShortModelRange(short: boolean): void {
  isShort = short;
}
