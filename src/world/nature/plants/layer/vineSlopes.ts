import { clamp } from "../../../../core/numbers";
import type { HeightAt } from "../../../landscape/buildSite";

/** Half a segment of a row, and half its width. */
const [alongM, acrossM] = [1.8, 0.3];
const steepest = 0.35;

/** For each plant how much the ground rises along its own z axis, and along its x axis. */
export function vineSlopes(items: Float32Array, heightAt: HeightAt): Float32Array {
  const slopes = new Float32Array(items.length / 3);
  for (let at = 0, s = 0; at < items.length; at += 6, s += 2) {
    const [x, , z, yaw] = items.subarray(at, at + 4);
    const [sin, cos] = [Math.sin(yaw), Math.cos(yaw)];
    const rise = (dx: number, dz: number, m: number) => clamp((heightAt(x + dx * m, z + dz * m) - heightAt(x - dx * m, z - dz * m)) / (2 * m), -steepest, steepest);
    slopes[s] = rise(sin, cos, alongM);
    slopes[s + 1] = rise(cos, -sin, acrossM);
  }
  return slopes;
}
