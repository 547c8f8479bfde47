/** `cos` and `sin` are those of the glider's pitch. */
interface TrailPoint {
  x: number;
  alt: number;
  level: number;
  cos: number;
  sin: number;
}

/** The last places of the glider, the newest at `next − 1`. The same records are used again and again. */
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

/** The oldest place makes room for a new one. */
export function moveTrailOn(trail: Trail): void {
  trail.next = (trail.next + 1) % most;
  trail.count = Math.min(most, trail.count + 1);
}
