import { common, metal } from "../kit/building/colours";
import { lofted, section } from "../kit/building/lofted";
import { Structure } from "../kit/building/structure";
import { chance } from "../kit/chance";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import type { Point } from "../kit/vectors";
import { rubber, tyredWheel } from "./wheels";

interface Pickup {
  length: number;
  half: number;
  height: number;
  paint: Ramp;
  rims: Ramp;
  /** How round its edges are. */
  bevel: number;
  /** How much the shades of its panels differ, as the sun and the rust have left them. */
  spread: number;
}

export const pickups: Record<string, Pickup> = {
  nb_pickup: {
    length: 5.2,
    half: 0.96,
    height: 1.85,
    paint: [0x2b4a4c, 0x5d8f8e, 0xa3c4bd],
    rims: metal.zinc,
    bevel: 0.07,
    spread: 0.06,
  },
  nb_pickup_alt: {
    length: 4.9,
    half: 0.94,
    height: 1.9,
    paint: [0x4a2417, 0x93583a, 0xb99a78],
    rims: metal.rust,
    bevel: 0.16,
    spread: 0.2,
  },
};

type PickupMaterial = "lack" | "reifen" | "felge" | "fenster_glas" | "metall_dunkel" | "metall_chrom" | "lampe";

/** Parked in the dust, its nose towards +z. */
export function pickup(
  name: string,
  { length, half, height, paint, rims, bevel, spread }: Pickup,
  isLow: boolean,
): Part[] {
  const structure = new Structure<PickupMaterial>(
    {
      lack: paint,
      reifen: rubber,
      felge: rims,
      fenster_glas: common.fenster_glas,
      metall_dunkel: metal.iron,
      metall_chrom: metal.zinc,
      lampe: [0x8f8a78, 0xd8d2bc, 0xfff8e0],
    },
    chance(name),
  );
  const [back, front] = [-length / 2 + 0.06, length / 2 - 0.06];
  const [sill, belt, cabBack, cabFront, axles] = [0.42, 1.08, -0.62, 0.86, [back + 1.05, front - 0.92]];
  const body = (z: number, high: number, narrow = 0) => section(z, half - narrow, sill, high, bevel);
  const cab = [
    body(cabBack, belt),
    body(cabFront, belt),
    body(front - 0.2, belt - 0.04, bevel / 2),
    body(front, belt - 0.14, bevel),
  ];
  lofted(structure, "lack", isLow ? [cab[0], cab[3]] : cab, 0.5, spread);
  // The bed is open: walls and a floor.
  const wall = (x: number) => {
    const shade = 0.5 + structure.chance.between(-spread, spread);
    structure.box("lack", [0.07, belt - sill, cabBack - back], [x, sill, (cabBack + back) / 2], { shade });
  };
  wall(half - 0.035);
  wall(0.035 - half);
  structure.box("lack", [2 * half - 0.14, belt - sill - 0.02, 0.06], [0, sill, back + 0.03], { shade: 0.45 });
  structure.box("metall_dunkel", [2 * half - 0.14, 0.22, cabBack - back], [0, sill, (cabBack + back) / 2], {
    shade: 0.45,
    without: "-x+x-y-z+z",
  });
  // Glass on all sides, a roof above.
  const [foot, head, top] = [half - 0.06, half - 0.2, height - 0.09];
  const ring = (z: readonly [number, number], out: number, y: number): Point[] => [
    [-out, y, z[1]],
    [out, y, z[1]],
    [out, y, z[0]],
    [-out, y, z[0]],
  ];
  const [low, high] = [
    ring([cabBack + 0.03, cabFront - 0.02], foot, belt - 0.01),
    ring([cabBack + 0.14, cabFront - 0.46], head, top),
  ];
  for (let i = 0; i < 4; i++) {
    const next = (i + 1) % 4;
    structure.face("fenster_glas", [low[i], low[next], high[next], high[i]], i === 0 ? 0.55 : 0.36);
  }
  const roof = (z: number, narrow: number) => section(z, head + 0.03 - narrow, top - 0.02, height, 0.05);
  const roofCuts = isLow
    ? [roof(cabBack + 0.12, 0), roof(cabFront - 0.42, 0)]
    : [roof(cabBack + 0.1, 0.06), roof(cabBack + 0.2, 0), roof(cabFront - 0.55, 0), roof(cabFront - 0.4, 0.06)];
  lofted(structure, "lack", roofCuts, 0.6, spread);
  for (const side of [-1, 1]) {
    for (const z of axles) {
      if (!isLow) {
        const arch = Array.from({ length: 9 }, (_, i): Point => [
          side * (half + 0.004),
          0.4 + Math.sin((i / 8) * Math.PI) * 0.46,
          z - side * Math.cos((i / 8) * Math.PI) * -0.46,
        ]);
        structure.face("metall_dunkel", arch, 0.05);
      }
      tyredWheel(structure, [side * (half - 0.09), 0.37, z], {
        tyre: "reifen",
        rim: "felge",
        radius: 0.37,
        width: 0.24,
        side,
        isLow,
        sides: 14,
      });
    }
    if (isLow) continue;
    // Posts between the windows, door gaps and handles.
    for (const [from, to] of [
      [low[side > 0 ? 1 : 0], high[side > 0 ? 1 : 0]],
      [low[side > 0 ? 2 : 3], high[side > 0 ? 2 : 3]],
    ])
      post(structure, from, to);
    const x = side * (half + 0.002);
    for (const z of [cabBack + 0.16, cabFront - 0.08])
      structure.box("metall_dunkel", [0.008, belt - sill - bevel - 0.06, 0.02], [x, sill + 0.05, z], { shade: 0.1 });
    structure.box("metall_chrom", [0.03, 0.03, 0.14], [x, belt - bevel - 0.1, cabBack + 0.3], { shade: 0.6 });
    structure.box("lampe", [0.2, 0.15, 0.04], [side * (half - 0.3), 0.72, front], { shade: 0.6, without: "-z" });
    structure.box("metall_dunkel", [0.05, 0.14, 0.1], [side * (half + 0.01), belt + 0.02, cabFront - 0.2], {
      shade: 0.4,
    });
  }
  structure.box("metall_chrom", [2 * half - 0.06, 0.16, 0.12], [0, 0.42, front + 0.01], { shade: 0.55 });
  structure.box("metall_chrom", [2 * half - 0.06, 0.14, 0.1], [0, 0.42, back - 0.02], { shade: 0.5 });
  if (!isLow)
    for (let i = 0; i < 4; i++)
      structure.box("metall_dunkel", [2 * half - 0.9, 0.035, 0.02], [0, 0.67 + 0.06 * i, front + 0.004], {
        shade: 0.15,
        without: "-z",
      });
  return structure.parts();
}

function post(structure: Structure<PickupMaterial>, from: Point, to: Point): void {
  const out = Math.sign(from[0]) * 0.012;
  const edge = ([x, y, z]: Point, ahead: number): Point => [x + out, y, z + ahead];
  const corners = [edge(from, -0.045), edge(from, 0.045), edge(to, 0.045), edge(to, -0.045)];
  structure.face("lack", out > 0 ? corners.reverse() : corners, 0.5);
}
