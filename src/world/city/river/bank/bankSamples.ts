import { lerp } from "../../../../core/easing";
import type { Point } from "../../../mesh/polygons";
import type { Side } from "../../../records";

export interface BankPlace {
  x: number;
  z: number;
}

/**
 * A point of the quay's edge: the level direction to the water (`nx`, `nz`), the metres along the edge (`s`) and the
 * height of the upper walk (`y`).
 */
export interface BankSample extends BankPlace {
  nx: number;
  nz: number;
  s: number;
  y: number;
}

export function bankSamples(
  points: readonly BankPlace[],
  waterSide: Side,
  stepM: number,
  heightAt: (x: number, z: number) => number,
): BankSample[] {
  const places: BankPlace[] = points.slice(1).flatMap((to, k) => {
    const from = points[k];
    const parts = Math.max(1, Math.ceil(Math.hypot(to.x - from.x, to.z - from.z) / stepM));
    return Array.from({ length: parts }, (_, part) => ({
      x: lerp(from.x, to.x, part / parts),
      z: lerp(from.z, to.z, part / parts),
    }));
  });
  places.push(...points.slice(-1));
  let s = 0;
  return places.map(({ x, z }, k) => {
    const [before, after] = [places[Math.max(0, k - 1)], places[Math.min(places.length - 1, k + 1)]];
    const [tx, tz] = [after.x - before.x, after.z - before.z];
    const length = Math.hypot(tx, tz) || 1;
    if (k > 0) s += Math.hypot(x - before.x, z - before.z);
    return { x, z, nx: (-tz / length) * waterSide, nz: (tx / length) * waterSide, s, y: heightAt(x, z) };
  });
}

/** Finds the point `s` metres along the edge. */
export function bankSampleAt(samples: readonly BankSample[], s: number): BankSample {
  const next = samples.findIndex((sample) => sample.s >= s);
  if (next <= 0) return samples.at(next)!;
  const [a, b] = [samples[next - 1], samples[next]];
  const share = (s - a.s) / (b.s - a.s || 1);
  const mix = (key: keyof BankSample) => lerp(a[key], b[key], share);
  return { x: mix("x"), z: mix("z"), nx: mix("nx"), nz: mix("nz"), s, y: mix("y") };
}

/** A point `offsetM` metres from the edge, towards the water if positive. */
export const bankPoint = ({ x, z, nx, nz }: BankSample, offsetM: number, height: number): Point => [
  x + nx * offsetM,
  height,
  z + nz * offsetM,
];
