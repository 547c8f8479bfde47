import { linearColour } from "../../../../src/core/colour";
import { joined } from "../../kit/mesh";
import type { Thing } from "../draw/plate";
import { box, flat, pillar } from "./shapes";

const [white, dark] = [0xf4f7f2, 0x0d3844].map(linearColour);

/** An arch across the road at Z = 0, chequered above for a finish. */
export function arch(isFinish: boolean, colour = 0xff8152, halfWidth = 4.4): Thing[] {
  const band = isFinish
    ? {
        colour: ({ x, y }: { x: number; y: number }) =>
          (Math.floor(x / 0.42 + 100) + Math.floor(y / 0.42)) % 2 ? white : dark,
      }
    : flat(0xf4f7f2);
  return [
    {
      mesh: joined(
        ...[-1, 1].map((side) => pillar([side * halfWidth, -0.5, 0], 0.42, 5.1, 0.42, 28)),
        box([0, 4.2, 0], [2 * halfWidth + 0.8, 1.5, 0.8]),
      ),
      paint: flat(colour),
    },
    { mesh: box([0, 4.5, 0], [2 * halfWidth - 0.6, 0.84, 0.86]), paint: band },
  ];
}
