import type { CitySite } from "../../records";
import { addFlagMast, flagM, flagTopM } from "./props/flag";
import { type Spot, type StreetLifeContext, streetSpotFree } from "./streetLifeContext";

/** Radius of a tree's crown: of a tree of size 1, and of the largest one in a street. */
const [crownM, largestCrownM] = [3.9, 4.7];
/** Free room between the cloths of two flags. */
const besideFlagM = 1;

/** Whether a flag may stand there. Its cloth turns with the wind, and must touch neither leaves nor another flag. */
export function isFlagSpot(ctx: StreetLifeContext, spot: Spot, ignored?: CitySite): boolean {
  const { trees, chunks } = ctx.out;
  const awayM = ({ x, z }: Spot) => Math.hypot(x - spot.x, z - spot.z);
  return (
    streetSpotFree(ctx, spot, 0.3, ignored) &&
    trees.every((tree) => awayM(tree) > flagM + crownM * tree.s) &&
    chunks.list.every(({ flags }) => flags.every((flag) => awayM(flag) > flagM + besideFlagM))
  );
}

/** Puts up a flag. From then on, no tree is planted within its reach. */
export function placeFlagPole(
  { out, flagYaw, taken, leafless }: StreetLifeContext,
  d: number,
  { x, z }: Spot,
  y: number,
  yaw: number,
): void {
  const chunk = out.chunks.at(d);
  taken.take({ x, z }, 0, 0.3);
  leafless.push({ x, z, r: flagM + largestCrownM });
  addFlagMast(chunk.detail.frame(x, y, z, yaw));
  chunk.flags.push({ x, y: y + flagTopM, z, yaw: flagYaw, s: 1, c: 0xffffff });
}
