import type { BufferGeometry } from "three";
import { pitchRadius } from "./bikeGeometry";
import { colouredGeometry, joinRings } from "./colouredGeometry";

/** Builds rings about the X axis, joined one after another: wheels, hubs, discs. */
export function ringStack(
  profile: readonly (readonly [radius: number, x: number])[],
  segments: number,
  colour: (entry: number, angle: number) => number,
): BufferGeometry {
  const positions: number[] = [];
  const colours: number[] = [];
  const indices: number[] = [];
  for (const [k, [radius, x]] of profile.entries()) {
    for (let j = 0; j < segments; j++) {
      const angle = (j / segments) * 2 * Math.PI;
      positions.push(x, radius * Math.cos(angle), radius * Math.sin(angle));
      colours.push(colour(k, angle));
    }
    if (k > 0) joinRings(indices, (k - 1) * segments, k * segments, segments);
  }
  return colouredGeometry(positions, colours, indices);
}

/** Builds a cog. Its face looks along `direction`; what lies near the teeth has the second colour. */
export function toothedRing(
  teeth: number,
  x: number,
  thickness: number,
  innerRadius: number,
  direction: 1 | -1,
  hasSecondFace: boolean,
  colour: number,
  toothColour: number,
): BufferGeometry {
  const pitch = pitchRadius(teeth);
  const [tip, root] = [pitch + 0.0026, pitch - 0.0028];
  const split = Math.max(innerRadius, root - 0.004);
  const count = 2 * teeth;
  const outline = (k: number) => (k % 2 ? tip : root);
  const positions: number[] = [];
  const colours: number[] = [];
  const indices: number[] = [];
  const ring = (atX: number, radius: (k: number) => number, of: number) => {
    const first = colours.length;
    for (let k = 0; k < count; k++) {
      const angle = (k / count) * 2 * Math.PI;
      positions.push(atX, radius(k) * Math.cos(angle), radius(k) * Math.sin(angle));
      colours.push(of);
    }
    return first;
  };
  const face = (towards: 1 | -1, outer: number) => {
    const atX = x + (towards * thickness) / 2;
    const radii = [
      () => innerRadius,
      ...(colour !== outer && split > innerRadius + 0.001 ? [() => split] : []),
      outline,
    ];
    const rings = radii.map((radius, i) => ring(atX, radius, i === 0 ? colour : outer));
    for (let i = 1; i < rings.length; i++) {
      if (towards < 0) joinRings(indices, rings[i - 1], rings[i], count);
      else joinRings(indices, rings[i], rings[i - 1], count);
    }
  };
  face(direction, toothColour);
  if (hasSecondFace) face(direction > 0 ? -1 : 1, colour);
  joinRings(
    indices,
    ring(x - thickness / 2, outline, toothColour),
    ring(x + thickness / 2, outline, toothColour),
    count,
  );
  return colouredGeometry(positions, colours, indices);
}
