/** How far a foot tips on its pedal, in radians: the heel drops as the pedal goes down and rises behind. 0 is the crank at the top. */
export const pedalFootAngle = (crankRad: number): number => (10.5 - 12.5 * Math.sin(crankRad) - 2 * Math.cos(crankRad)) * Math.PI / 180;
