import { hash3 } from "../../../space/random";
import { itemSize } from "../layer/vegetationLayer";
import type { AtPlace } from "./groves";

/** Greatest number of lower bushes around a bush, and the chance that each of them is there. */
const most = 3;
const share = 0.6;
/** Least and greatest distance of a lower bush from the middle of a bush of scale 1. */
const besideM = [0.8, 1.5] as const;

/**
 * Adds lower bushes that lean against each bush, as bushes spread in the open: alone, each would be a ball on a lawn.
 * None is added where `isFree` returns false.
 */
export function spreadBushes(
  bushes: Float32Array,
  seed: number,
  heightAt: (x: number, z: number) => number,
  isFree: AtPlace,
): Float32Array {
  const grown: number[] = [];
  for (let at = 0; at < bushes.length; at += itemSize) {
    const [x, , z, yaw, scale] = bushes.subarray(at, at + itemSize);
    for (let k = 0; k < most; k++) {
      const draw = (n: number) => hash3(Math.floor(5 * x) + 13 * k, Math.floor(5 * z), seed + 660 + n);
      if (draw(0) > share) continue;
      // Mostly on one side, as towards the light.
      const turn = yaw + 3.5 * (draw(1) - 0.5);
      const awayM = scale * (besideM[0] + (besideM[1] - besideM[0]) * draw(2));
      const [px, pz] = [x + awayM * Math.cos(turn), z + awayM * Math.sin(turn)];
      if (isFree(px, pz))
        grown.push(px, heightAt(px, pz) - 0.15, pz, 2 * Math.PI * draw(3), scale * (0.35 + 0.45 * draw(4)), draw(5));
    }
  }
  return Float32Array.from([...bushes, ...grown]);
}
