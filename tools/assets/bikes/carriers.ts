import type { Vector3 } from "three";
import { at } from "../../../src/world/riders/bikes/bikeGeometry";
import { levelPick } from "../../../src/world/riders/bikes/detail";
import { colouredBox } from "../../../src/world/riders/bikes/tubes";
import { colours } from "./colours";
import { sides } from "./forks";
import { pipe, wire } from "./tubes";
import type { Workbench } from "./workbench";

interface CarrierForm {
  /**
   * Where the carrier lies, counted from the rear axle: its height, its front end and its rear end. Ahead of the axle
   * is positive.
   */
  height: number;
  from: number;
  to: number;
  half: number;
  colour: number;
}

/** Builds the luggage carrier above the rear wheel, on struts. */
export function buildCarrier(
  { frame, layout: { rearAxle }, detail }: Workbench,
  { height, from, to, half, colour }: CarrierForm,
): void {
  const material = colour === colours.black ? "carbon" : "metal";
  const rod = { radial: levelPick(detail, 3, 4, 7) };
  const on = (x: number, z: number, down = 0) => at(x, height - down, z).add(rearAxle);
  const corners = [on(0.45 * half, from), on(0.94 * half, from - 0.03), on(half, to + 0.05), on(0.6 * half, to)];
  frame.add(
    material,
    pipe(detail, [...corners, ...corners.toReversed().map(({ x, y, z }) => at(-x, y, z))], 0.0052, colour, {
      ...rod,
      side: at(0, 1, 0),
      closed: true,
      segments: levelPick(detail, 8, 16, 34),
    }),
  );
  for (const side of sides) {
    frame.add(
      material,
      pipe(detail, [on(side * 0.97 * half, -0.1), at(side * 0.068, 0.012, -0.004).add(rearAxle)], 0.0045, colour, rod),
    );
    if (detail.hd)
      frame.add(
        material,
        pipe(detail, [on(side * 0.97 * half, -0.2), at(side * 0.068, 0.03, -0.008).add(rearAxle)], 0.004, colour, rod),
      );
  }
  if (!detail.hi) return;
  for (const x of [-0.45 * half, 0, 0.45 * half])
    frame.add(material, wire(detail, [on(x, from - 0.01), on(x, to + 0.003)], 0.0036, colour));
  for (const z of [from - 0.1, to + 0.08])
    frame.add(material, wire(detail, [on(-0.97 * half, z, 0.005), on(0.97 * half, z, 0.005)], 0.0036, colour));
}

/** A bag with a rolled top, hung beside the wheel. `top` lies in its middle, just below the roll. */
export function buildPannier({ frame, detail }: Workbench, top: Vector3, colour: number): void {
  const from = (x: number, y: number, z: number) => at(x, y, z).add(top);
  const [height, outwards] = [0.35, Math.sign(top.x)];
  const fullness = (t: number) => Math.min(1, 0.62 + 3.2 * t) * (t > 0.93 ? 1 - 3 * (t - 0.93) : 1);
  const fold = [
    from(0, 0.035, 0),
    from(0, -0.02, 0),
    from(0.004 * outwards, -0.5 * height, -0.004),
    from(0, -height, 0.006),
  ];
  frame.add(
    "rubber",
    pipe(detail, fold, (t) => 0.068 * fullness(t), colour, {
      d: (t) => 0.148 * (1 - 0.08 * t),
      n: 4,
      segments: levelPick(detail, 2, 5, 12),
      radial: levelPick(detail, 6, 10, 20),
      caps: true,
    }),
  );
  if (!detail.hi) return;
  frame.add(
    "rubber",
    pipe(detail, [from(0, 0.038, -0.15), from(0, 0.038, 0.15)], 0.017, colour, { d: 0.024, caps: true }),
  );
  frame.add("carbon", colouredBox(0.003, 0.022, 0.23, from(outwards * 0.0675, -0.06, 0), colours.black));
  if (!detail.hd) return;
  frame.add("carbon", colouredBox(0.003, 0.05, 0.05, from(outwards * 0.071, -0.15, 0), colours.reflex));
  for (const z of [0.09, -0.09]) {
    const hook = [
      from(outwards * 0.066, -0.07, z),
      from(outwards * 0.06, 0, z),
      from(outwards * 0.018, 0.057, z),
      from(outwards * -0.02, 0.045, z),
    ];
    frame.add(
      "carbon",
      pipe(detail, hook, 0.0125, colours.black, { side: at(0, 0, 1), d: 0.0022, segments: 8, radial: 6 }),
    );
  }
}
