/** `cos` and `sin` are those of the glider's pitch. */
interface TrailPoint {
  x: number;
  alt: number;
  level: number;
  cos: number;
  sin: number;
}

/** The last places of the glider in a ring buffer, the newest at `next − 1`. Its records are used again and again. */
export interface Trail {
  points: TrailPoint[];
  next: number;
  count: number;
  waitS: number;
}

const most = 120;

export const newTrail = (): Trail => ({
  points: Array.from({ length: most }, () => ({ x: 0, alt: 0, level: 1, cos: 1, sin: 0 })),
  next: 0,
  count: 0,
  waitS: 0,
});

export const trailPoint = ({ points, next, count }: Trail, i: number): TrailPoint =>
  points[(next - count + i + most) % most];

/** Makes room for a new place. Once the buffer is full, the oldest one is lost. */
export function moveTrailOn(trail: Trail): void {
  trail.next = (trail.next + 1) % most;
  trail.count = Math.min(most, trail.count + 1);
}
