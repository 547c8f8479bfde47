let field6IsShift = true;

/** Two-sided controllers were built in two ways: their key field 6 or 7 is the shift button. */
export const playField6IsShift = (): boolean => field6IsShift;
export function setPlayField6IsShift(isShift: boolean): void {
  field6IsShift = isShift;
}
