export type ProfilePoint = readonly [z: number, y: number];

/** Height at which the station's walls end and its glass halls begin. */
export const stationBaseM = 6;

/** A hall's cross-section: up a wall, over half an ellipse, and down again. */
export function archProfile(
  middleZ: number,
  halfWidth: number,
  springY: number,
  apexY: number,
  segments: number,
): ProfilePoint[] {
  const arch = Array.from({ length: segments + 1 }, (_, k): ProfilePoint => {
    const angle = Math.PI * (1 - k / segments);
    return [middleZ + halfWidth * Math.cos(angle), springY + (apexY - springY) * Math.sin(angle)];
  });
  return [[middleZ - halfWidth, stationBaseM], ...arch, [middleZ + halfWidth, stationBaseM]];
}
