import { pitchRadius } from "../../../src/world/riders/bikes/bikeGeometry";
import { levelPick } from "../../../src/world/riders/bikes/detail";
import { arc, pipe } from "./tubes";
import type { Workbench } from "./workbench";

export interface ChainGuardForm {
  ringX: number;
  teeth: number;
  material: "paint" | "metal";
  colour: number;
}

/** A plate beside the chain that bends around the front of the ring and keeps trousers clean. */
export function buildChainGuard(
  { frame, layout: { bottomBracket, rearAxle }, detail }: Workbench,
  { ringX, teeth, material, colour }: ChainGuardForm,
): void {
  const x = ringX - 0.0095;
  const radius = pitchRadius(teeth) + 0.009;
  const front = arc(bottomBracket.clone().setX(x), radius, -18, 92, levelPick(detail, 2, 5, 14));
  const end = rearAxle
    .clone()
    .setX(x)
    .setY(rearAxle.y + 0.058)
    .setZ(rearAxle.z + 0.085);
  const top = front.at(-1)!;
  frame.add(
    material,
    pipe(detail, [...front, top.clone().lerp(end, 0.5), end], 0.0012, colour, {
      n: 2.6,
      d: (t) => 0.0185 * Math.min(1, 0.35 + 5 * t) * (1 - 0.45 * t),
      segments: levelPick(detail, 3, 10, 30),
      radial: levelPick(detail, 4, 4, 8),
      caps: detail.hi,
    }),
  );
}
