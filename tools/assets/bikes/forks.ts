import type { Vector3 } from "three";
import { at, moved } from "../../../src/world/riders/bikes/bikeGeometry";
import { levelPick } from "../../../src/world/riders/bikes/detail";
import { tubeBetween } from "../../../src/world/riders/bikes/tubes";
import { colours } from "./colours";
import { across, pipe, white } from "./tubes";
import type { Workbench } from "./workbench";

export const sides = [1, -1] as const;

interface ForkForm {
  /** Radius of the blades at the crown and at the axle. */
  radius: number;
  endRadius: number;
  /** Half of the distance between the blades, at the crown and at the axle. */
  crownHalf: number;
  endHalf: number;
  /** Whether the blades bend ahead towards their ends, as steel forks do; else they are straight. */
  isBent?: boolean;
  /** How many times deeper than wide the blades are. */
  depth?: number;
  colour?: number;
  material?: "paint" | "metal" | "carbon";
}

/** Crown, blades and the ends that hold the wheel. */
export function buildFork(
  { fork, layout: { onSteerer, headLength, frontAxle, steerNormal }, detail }: Workbench,
  form: ForkForm,
): void {
  const { radius, endRadius, crownHalf, endHalf, isBent = false, depth = 1, colour = white, material = "paint" } = form;
  const blade = (t: number) => radius + (endRadius - radius) * t ** 1.3;
  fork.add(
    material,
    tubeBetween(
      onSteerer(-headLength - 0.03),
      onSteerer(-headLength - 0.003),
      radius * 1.25,
      0.0195,
      detail.rad,
      colour,
      false,
    ),
  );
  for (const side of sides) {
    // Each blade runs from the crown's middle outwards, over a round shoulder, and down.
    const below = (down: number, left: number, ahead = 0) => onSteerer(-headLength - down, ahead, side * left);
    const [shoulder, end] = [below(0.05, crownHalf), at(side * endHalf, frontAxle.y + 0.012, frontAxle.z - 0.002)];
    const way = end.clone().sub(shoulder);
    const bend = isBent
      ? ([
          [0.33, -0.01],
          [0.64, -0.015],
          [0.86, -0.009],
        ] as const)
      : detail.hi
        ? ([[0.5, 0]] as const)
        : [];
    const path = [
      below(0.017, 0),
      ...(detail.hi ? [below(0.0185, 0.55 * crownHalf)] : []),
      below(0.026, 0.93 * crownHalf),
      shoulder,
      ...bend.map(([share, ahead]) => moved(shoulder, [share, way], [ahead, steerNormal])),
      end,
    ];
    fork.add(
      material,
      pipe(detail, path, blade, colour, {
        d: (t) => blade(t) * depth,
        segments: levelPick(detail, 4, 8, 14),
        caps: true,
      }),
    );
    if (!detail.hi) continue;
    fork.add(
      "metal",
      tubeBetween(
        moved(end, [0.01, at(0, 1, 0)]),
        at(side * endHalf, frontAxle.y - 0.009, frontAxle.z),
        0.0058,
        0.0095,
        6,
        colours.steel,
      ),
      across(detail, frontAxle, side * (endHalf + 0.003), side * (endHalf + 0.013), 0.0095, colours.silver, 0.007),
    );
  }
}

/** Builds the head tube with its bearings, in which the fork turns. */
export function buildHead(
  { frame, fork, layout: { onSteerer, headLength }, detail }: Workbench,
  radius: number,
  { lowerRadius = radius, cups = colours.black } = {},
): void {
  const thickness = (t: number) => lowerRadius + (radius - lowerRadius) * t + 0.0012 * (2 * Math.abs(t - 0.5)) ** 6;
  frame.add(
    "paint",
    pipe(detail, [onSteerer(-headLength), onSteerer(-headLength / 2), onSteerer(0)], thickness, white, {
      segments: levelPick(detail, 1, 2, 8),
      caps: true,
    }),
  );
  if (!detail.hi) return;
  frame.add(
    "metal",
    tubeBetween(onSteerer(-0.0005), onSteerer(0.009), radius + 0.0015, radius - 0.002, detail.rad, cups),
    tubeBetween(
      onSteerer(-headLength - 0.009),
      onSteerer(-headLength + 0.0005),
      lowerRadius - 0.001,
      lowerRadius + 0.0015,
      detail.rad,
      cups,
    ),
  );
  fork.add("metal", tubeBetween(onSteerer(0.009), onSteerer(0.014), radius - 0.003, radius - 0.005, detail.rad, cups));
}

/** Builds the dropouts: plates at the ends of the stays, with the rear wheel's nuts. */
export function buildRearEnds(
  { frame, layout: { rearAxle }, detail }: Workbench,
  half: number,
  stay: Vector3,
  nuts = colours.silver,
  paint = 0xdadada,
): void {
  if (!detail.hi) return;
  for (const side of sides) {
    const plate = [
      stay.clone().setX(side * half),
      at(side * half, rearAxle.y + 0.008, rearAxle.z),
      at(side * half, rearAxle.y - 0.013, rearAxle.z - 0.004),
    ];
    frame.add("paint", pipe(detail, plate, 0.003, paint, { d: 0.014, n: 3, segments: 3, caps: true }));
    frame.add("metal", across(detail, rearAxle, side * (half + 0.002), side * (half + 0.013), 0.0098, nuts, 0.007));
  }
}
