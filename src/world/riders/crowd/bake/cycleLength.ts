/** A foot stands on the ground while it is less than this above its lowest place. */
const plantedM = 0.03;
const leastM = 0.3;

/** A foot's height and depth in each frame of a clip. */
export interface FootTrack {
  heights: readonly number[];
  depths: readonly number[];
}

/**
 * Works out how far a clip carries somebody in one round, from the speed at which feet on the ground move back.
 * Undefined when no foot stands there.
 */
export function cycleLength(feet: readonly FootTrack[], durationS: number): number | undefined {
  if (feet.length < 2) return undefined;
  const speeds = feet
    .flatMap(({ heights, depths }) => {
      const { length } = heights;
      if (length < 4) return [];
      const highest = Math.min(...heights) + plantedM;
      return depths.flatMap((depth, i) => {
        const next = (i + 1) % length;
        const speed = (depth - depths[next]) / (durationS / length);
        return heights[i] <= highest && heights[next] <= highest && speed > 0 ? [speed] : [];
      });
    })
    .sort((a, b) => a - b);
  const lengthM = (speeds[speeds.length >> 1] ?? 0) * durationS;
  return lengthM > leastM ? lengthM : undefined;
}
