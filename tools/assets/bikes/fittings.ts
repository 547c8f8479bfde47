import { type BufferGeometry, SphereGeometry, type Vector3 } from "three";
import { at, moved } from "../../../src/world/riders/bikes/bikeGeometry";
import { type DetailSpec, levelPick } from "../../../src/world/riders/bikes/detail";
import { sweepTube } from "../../../src/world/riders/bikes/sweepTube";
import { colouredBox, tintGeometry, tubeBetween } from "../../../src/world/riders/bikes/tubes";
import { colours } from "./colours";
import { arc, pipe, wire } from "./tubes";
import type { Pieces } from "./workbench";

export interface MudguardForm {
  /** Radius of the guard around the wheel's axle, and its width. */
  radius: number;
  width: number;
  /** Where the guard begins at its front and ends at its rear, in degrees from straight ahead over the top. */
  fromDeg: number;
  toDeg: number;
  material: "paint" | "carbon" | "metal";
  colour: number;
  /** Where pairs of stays hold the guard, in degrees from straight ahead over the top. */
  stays: readonly number[];
  /** Half of the distance between two stays at the axle. */
  half?: number;
  /** Whether a soft flap hangs from the guard's lower end. */
  hasFlap?: boolean;
}

/** Builds a mudguard and its stays. */
export function buildMudguard(
  pieces: Pieces,
  detail: DetailSpec,
  axle: Vector3,
  { radius, width, fromDeg, toDeg, material, colour, stays, half = 0.058, hasFlap }: MudguardForm,
): void {
  const section = { radial: levelPick(detail, 4, 6, 12), n: 2.6, w: width / 2, d: 0.0013 } as const;
  /** Bends the guard across the wheel, so that its edges come down beside the tyre. */
  const bent = (x: number, y: number): [number, number] => [x, y + ((0.24 * width) / 0.0013) * x ** 4];
  const steps = Math.ceil((toDeg - fromDeg) / levelPick(detail, 34, 15, 7));
  pieces.add(material, sweepTube(arc(axle, radius, fromDeg, toDeg, steps), { ...section, warp: bent, color: colour }));
  if (!detail.hi) return;
  if (hasFlap) {
    pieces.add(
      "rubber",
      sweepTube(arc(axle, radius + 0.002, toDeg - 3, toDeg + 9, 2), {
        ...section,
        warp: bent,
        w: (t) => (width / 2) * (0.98 + 0.12 * t),
        color: colours.black,
      }),
    );
  }
  for (const degrees of stays) {
    const [top] = arc(axle, radius - 0.22 * width, degrees, degrees, 0);
    const atAxle = moved(axle, [0.02, top.clone().sub(axle).normalize()]);
    for (const side of [1, -1]) {
      pieces.add(
        "metal",
        wire(detail, [top.clone().setX(side * width * 0.49), atAxle.clone().setX(side * half)], 0.0022, colours.steel),
      );
    }
  }
}

/** A lamp that looks along `ahead`; its glass is round. */
export function buildLamp(
  pieces: Pieces,
  detail: DetailSpec,
  place: Vector3,
  ahead: Vector3,
  { radius = 0.033, length = 0.06, colour = colours.black, glass = colours.glass } = {},
): void {
  const along = ahead.clone().normalize();
  const isMetal = colour === colours.chrome;
  const housing = [-1, -0.86, -0.45, 0].map((share) => moved(place, [share * length, along]));
  pieces.add(
    isMetal ? "metal" : "carbon",
    pipe(detail, housing, (t) => radius * Math.sqrt(Math.max(0.03, 1 - (1 - t) ** 2.4)), colour, {
      segments: levelPick(detail, 2, 3, 8),
      caps: true,
    }),
  );
  if (!detail.hi) return;
  pieces.add(
    isMetal ? "metal" : "carbon",
    tubeBetween(
      place,
      moved(place, [0.005, along]),
      radius * 1.04,
      radius,
      detail.rad,
      isMetal ? colours.chrome : colours.plastic,
    ),
  );
  pieces.add(
    "carbon",
    tubeBetween(
      moved(place, [0.004, along]),
      moved(place, [0.0075, along]),
      radius * 0.9,
      radius * 0.82,
      detail.rad,
      glass,
    ),
  );
}

/** Builds a red light and reflector in one, looking back. */
export function buildRearLamp(
  pieces: Pieces,
  detail: DetailSpec,
  { x, y, z }: Vector3,
  width = 0.07,
  height = 0.036,
): void {
  pieces.add("carbon", colouredBox(width, height, 0.018, at(x, y, z), colours.red));
  if (!detail.hi) return;
  pieces.add("carbon", colouredBox(width + 0.005, height + 0.005, 0.016, at(x, y, z + 0.005), colours.black));
  if (detail.hd) pieces.add("carbon", colouredBox(width * 0.36, height * 0.5, 0.019, at(x, y, z), 0xe0363b));
}

/** Builds a bell beside a grip: a dome with its lever. */
export function buildBell(pieces: Pieces, { hi, hd }: DetailSpec, { x, y, z }: Vector3, colour = colours.chrome): void {
  if (!hi) return;
  const dome = new SphereGeometry(0.0235, hd ? 16 : 8, hd ? 6 : 3, 0, 2 * Math.PI, 0, Math.PI / 2);
  pieces.add(
    "metal",
    tintGeometry(dome.scale(1, 0.72, 1).translate(x, y + 0.02, z), colour),
    tubeBetween(at(x, y, z), at(x, y + 0.021, z), 0.011, 0.0215, hd ? 14 : 6, colours.darkMetal),
  );
  if (hd) pieces.add("metal", colouredBox(0.034, 0.003, 0.008, at(x + 0.02, y + 0.012, z - 0.012), colours.steel));
}

/** A bottle in its cage. `base` is where the cage sits on the tube, `away` leads out of the frame's tube. */
export function buildBottle(
  pieces: Pieces,
  detail: DetailSpec,
  base: Vector3,
  along: Vector3,
  away: Vector3,
  colour: number,
): void {
  const foot = moved(base, [0.037, away]);
  // Outline of the bottle from its foot up: height and radius.
  const outline = detail.hd
    ? [
        [0, 0.031],
        [0.006, 0.0365],
        [0.07, 0.0365],
        [0.085, 0.0338],
        [0.1, 0.0365],
        [0.158, 0.0365],
        [0.176, 0.03],
        [0.182, 0.0265],
      ]
    : [
        [0, 0.034],
        [0.16, 0.0365],
        [0.182, 0.0265],
      ];
  pieces.add(
    "rubber",
    ...outline.slice(1).map(([up, radius], i) => {
      const [below, radiusBelow] = outline[i];
      return tubeBetween(
        moved(foot, [below, along]),
        moved(foot, [up, along]),
        radiusBelow,
        radius,
        detail.rad,
        colour,
        i === 0,
      );
    }),
  );
  if (!detail.hi) return;
  pieces.add(
    "carbon",
    tubeBetween(moved(foot, [0.182, along]), moved(foot, [0.197, along]), 0.0285, 0.026, detail.rad, colours.black),
    tubeBetween(moved(foot, [0.197, along]), moved(foot, [0.216, along]), 0.0125, 0.009, detail.cyl, colours.plastic),
  );
  for (const side of [1, -1]) {
    const cage = [
      [0.012, 0.004, 0.004],
      [0.03, 0.026, 0.012],
      [0.075, 0.0375, 0.03],
      [0.125, 0.036, 0.046],
      [0.145, 0.012, 0.073],
    ].map(([up, left, out]) => moved(base, [up, along], [out, away]).setX(side * left));
    pieces.add(
      "carbon",
      pipe(detail, cage, 0.0026, colours.black, {
        d: 0.0045,
        radial: levelPick(detail, 4, 4, 6),
        segments: levelPick(detail, 2, 5, 14),
      }),
    );
  }
}

/** A single leg, folded up along the chain stay. */
export function kickstand(detail: DetailSpec, foot: Vector3, end: Vector3, colour = colours.steel): BufferGeometry[] {
  if (!detail.hi) return [];
  const rubberFoot = tubeBetween(
    end,
    moved(end, [0.02, end.clone().sub(foot).normalize()]),
    0.0085,
    0.008,
    detail.cyl,
    colours.black,
  );
  return [pipe(detail, [foot, end], (t) => 0.0075 - 0.0015 * t, colour, { caps: true }), rubberFoot];
}
