import { clamp } from "../../../../core/numbers";
import type { HeightAt } from "../../../landscape/buildSite";

/** Half the length and half the width of a row's segment, in metres. */
const [alongM, acrossM] = [1.8, 0.3];
const steepest = 0.35;

/** For each plant how much the ground rises along its own z axis, and along its x axis. */
export function vineSlopes(items: Float32Array, heightAt: HeightAt): Float32Array {
  const slopes = new Float32Array(items.length / 3);
  for (let at = 0, s = 0; at < items.length; at += 6, s += 2) {
    const x = items[at];
    const z = items[at + 2];
    const sin = Math.sin(items[at + 3]);
    const cos = Math.cos(items[at + 3]);
    slopes[s] = rise(heightAt, x, z, sin * alongM, cos * alongM) / (2 * alongM);
    slopes[s + 1] = rise(heightAt, x, z, cos * acrossM, -sin * acrossM) / (2 * acrossM);
  }
  for (let s = 0; s < slopes.length; s++) slopes[s] = clamp(slopes[s], -steepest, steepest);
  return slopes;
}

const rise = (heightAt: HeightAt, x: number, z: number, dx: number, dz: number) =>
  heightAt(x + dx, z + dz) - heightAt(x - dx, z - dz);
