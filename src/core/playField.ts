let field6IsShift = true;

/**
 * Whether field 6 of a controller's key message is the shift button, and field 7 the on/off button. On some
 * controllers, it is the other way round.
 */
export const playField6IsShift = (): boolean => field6IsShift;
export function setPlayField6IsShift(isShift: boolean): void {
  field6IsShift = isShift;
}
