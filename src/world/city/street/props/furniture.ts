import type { Point } from "../../../mesh/polygons";
import { ringCorners } from "../../../mesh/solids";
import { FacadeCell } from "../../atlas/facadeCells";
import { type ColorMeshBuilder, type FaceOptions, shining } from "../../mesh/colorMeshBuilder";

// What stands on pavements. Everything stands on y = 0 of the builder's frame, unless it is told a height.

const dark = 0x3a3d40;

/** Picks one of a list of colours by a number from 0 to less than 1. */
export const pickColor = (colors: readonly number[], share: number): number =>
  colors[Math.min(colors.length - 1, Math.floor(share * colors.length))];

/** Adds a bench that faces -z. */
export function addBench(to: ColorMeshBuilder): void {
  for (const x of [-0.75, 0.75]) to.box(x - 0.04, 0, -0.25, x + 0.04, 0.44, 0.22, 0x33373a);
  to.box(-0.95, 0.42, -0.24, 0.95, 0.47, 0.2, 0x8a6a48);
  to.box(-0.95, 0.5, 0.18, 0.95, 0.88, 0.22, 0x8a6a48);
}

export function addBollard(to: ColorMeshBuilder, x: number, z: number): void {
  to.ring(x, z, -0.05, 0.85, 0.09, 0.085, 6, 0x34373a);
  to.ring(x, z, 0.62, 0.7, 0.095, 0.095, 6, 0xd8d6d0);
  to.ring(x, z, 0.85, 0.92, 0.085, 0.04, 6, 0x34373a);
}

export function addLitterBin(to: ColorMeshBuilder, x: number, z: number): void {
  to.ring(x, z, -0.05, 0.82, 0.2, 0.22, 8, 0xe0702a);
  to.ring(x, z, 0.82, 0.9, 0.23, 0.18, 8, dark);
  to.ring(x, z, -0.05, 0.07, 0.215, 0.215, 8, dark);
}

export function addPlanter(to: ColorMeshBuilder, x: number, z: number, random: () => number): void {
  to.box(x - 0.6, 0, z - 0.6, x + 0.6, 0.62, z + 0.6, 0xb4ada2, {
    uv: { cell: FacadeCell.PUTZ, su: 1.2, sv: 0.62, y0: to.groundY },
  });
  // A box shrub, cut to a ball.
  const shrub = pickColor(shrubColors, random());
  const options = { rot: 3 * random(), ...leafy(to) };
  const size = 0.9 + 0.2 * random();
  const rings = to.isPlain
    ? [
        [0, 0.42],
        [0.45, 0.55],
        [0.9, 0],
      ]
    : [
        [0, 0.36],
        [0.32, 0.53],
        [0.62, 0.5],
        [0.86, 0.3],
        [0.95, 0],
      ];
  for (let i = 1; i < rings.length; i++) {
    const [[low, below], [high, above]] = [rings[i - 1], rings[i]];
    to.ring(x, z, 0.6 + size * low, 0.6 + size * high, size * below, size * above, to.isPlain ? 7 : 9, shrub, options);
  }
}

const shrubColors = [0x4f6b33, 0x5d7a3a, 0x46602e];
const leafGreen = shrubColors[0];
/** Surface of plants that are cut to a form: small leaves all over. */
const leafy = ({ groundY }: ColorMeshBuilder): FaceOptions => ({
  uv: { cell: FacadeCell.GRASS, su: 1.8, sv: 1.8, y0: groundY, fit: false },
  roof: FacadeCell.GRASS,
  roofScale: 1.8,
});

/** A cut hedge, narrower at its top. */
export function addHedge(to: ColorMeshBuilder, [x0, y0, z0]: Point, [x1, y1, z1]: Point): void {
  const roundM = to.isPlain ? 0 : 0.1;
  to.box(x0, y0, z0, x1, y1 - roundM, z1, leafGreen, { ...leafy(to), skip: roundM > 0 ? ["-y", "+y"] : ["-y"] });
  if (roundM > 0) to.hip(x0, x1, z0, z1, y1 - roundM, roundM, roundM, leafGreen, FacadeCell.GRASS, 0x55813a);
}

export function addManholeCover(to: ColorMeshBuilder, x: number, z: number, y: number): void {
  // Worn iron in a collar of concrete: dark iron alone looks like a hole in the pavement.
  const up = [0, 1, 0] as const;
  to.panel(ringCorners(x, z, y + 0.012, 0.44, 14), 0x9e988d, up);
  to.panel(ringCorners(x, z, y + 0.018, 0.35, 14), 0x77766f, up);
  for (const out of [-0.18, 0, 0.18]) {
    const half = out === 0 ? 0.3 : 0.23;
    to.panel(levelSheet(x - half, x + half, y + 0.024, z + out - 0.03, z + out + 0.03), 0x96958e, up);
  }
}

const levelSheet = (x0: number, x1: number, y: number, z0: number, z1: number): Point[] => [
  [x0, y, z0],
  [x1, y, z0],
  [x1, y, z1],
  [x0, y, z1],
];

/** Adds the open earth at a tree's foot, with its edge. */
export function addTreeGrate(to: ColorMeshBuilder, x: number, z: number, y: number, size: number): void {
  const half = size / 2;
  const edge = 0x55595c;
  const earth = 0x4a3b2c;
  const [inside, up] = [half - 0.08, [0, 1, 0]] as const;
  if (to.isPlain) {
    to.box(x - half, y, z - half, x + half, y + 0.05, z + half, edge, { skipDown: true });
    to.panel(levelSheet(x - inside, x + inside, y + 0.06, z - inside, z + inside), earth, up);
    return;
  }
  to.panel(levelSheet(x - inside, x + inside, y + 0.02, z - inside, z + inside), earth, up);
  for (const side of [-1, 1]) {
    const out = half * side;
    const inner = (half - 0.08) * side;
    to.box(x + Math.min(out, inner), y, z - half, x + Math.max(out, inner), y + 0.07, z + half, edge, {
      skipDown: true,
    });
    to.box(x - half + 0.08, y, z + Math.min(out, inner), x + half - 0.08, y + 0.07, z + Math.max(out, inner), edge, {
      skipDown: true,
    });
  }
}

const paper = 0xf2efe6;
const columnM = 0.62;
const litPoster = shining(0.125);

/** Five posters around a column, each with a picture and two lines below it. */
function addPosters(to: ColorMeshBuilder, x: number, z: number, y: number, color: number, picture: number): void {
  const sides = 10;
  to.ring(x, z, y, y + 0.9, columnM, columnM, sides, color, { skipDown: true, ...litPoster });
  const out = columnM * Math.cos(Math.PI / sides) + 0.006;
  for (let side = 0; side < sides; side++) {
    const angle = ((side + 1) * 2 * Math.PI) / sides;
    const normal = [Math.cos(angle), 0, Math.sin(angle)] as const;
    const piece = (from: number, till: number, low: number, high: number, hex: number) => {
      const at = (aside: number, height: number) =>
        [x + normal[0] * out - normal[2] * aside, y + height, z + normal[2] * out + normal[0] * aside] as const;
      to.panel([at(from, low), at(till, low), at(till, high), at(from, high)], hex, normal, litPoster);
    };
    // Each poster spans two of the column's sides, one left and one right of a fold.
    const isLeft = side % 2 === 0;
    piece(isLeft ? -0.14 : -0.19, isLeft ? 0.19 : 0.14, 0.34, 0.78, side % 4 < 2 ? picture : paper);
    for (const line of [0.22, 0.12])
      piece(isLeft ? -0.14 : -0.19, isLeft ? 0.19 : line * 0.6, line, line + 0.05, paper);
  }
}

export function addAdvertisingColumn(
  to: ColorMeshBuilder,
  x: number,
  z: number,
  y: number,
  posters: readonly number[],
): void {
  const green = 0x2e4a3c;
  to.ring(x, z, y, y + 0.25, 0.75, 0.75, 10, green);
  posters.forEach((poster, i) => addPosters(to, x, z, y + 0.25 + 0.9 * i, poster, posters[(i + 1) % posters.length]));
  to.ring(x, z, y + 2.95, y + 3.3, 0.72, 0.3, 10, green, { keepDown: true });
}

export const bikeColors = [0x1c1e22, 0x9a1f24, 0x1f4f8a, 0xe8e6e0, 0x2f6a3c, 0x5c5f63, 0xc9a227];

/** Adds stands for bicycles, 1 m apart along x. Not every one holds a bicycle. */
export function addBikeRack(to: ColorMeshBuilder, places: number, random: () => number): void {
  for (let j = 0; j < places; j++) {
    const x = j - (places - 1) / 2;
    for (const z of [-0.4, 0.4])
      to.box(x - 0.025, 0, z - 0.025, x + 0.025, 0.85, z + 0.025, 0x8d9296, { skip: ["-y", "+y"] });
    to.box(x - 0.025, 0.82, -0.425, x + 0.025, 0.87, 0.425, 0x8d9296);
    if (random() < 0.65) addBicycle(to, x + 0.22, pickColor(bikeColors, random()));
  }
}

/** A bicycle that stands along z. */
export function addBicycle(to: ColorMeshBuilder, x: number, color: number): void {
  const rubber = 0x1a1a1a;
  const isSimple = to.isPlain;
  const step = isSimple ? 2 : 1;
  for (const z of [-0.52, 0.52]) {
    const rim = (i: number, radius: number): Point => [
      x,
      0.34 + radius * Math.sin((i * Math.PI) / 6),
      z + radius * Math.cos((i * Math.PI) / 6),
    ];
    for (let i = 0; i < 12; i += step) {
      const tyre = [rim(i, 0.34), rim(i + step, 0.34), rim(i + step, 0.285), rim(i, 0.285)];
      for (const way of [-1, 1]) to.panel(tyre, rubber, [way, 0, 0]);
    }
    // Two pairs of spokes are enough to see a wheel.
    for (const i of isSimple ? [] : [1, 4]) {
      const spoke = [rim(i, 0.3), rim(i + 0.08, 0.3), rim(i + 6, 0.3), rim(i + 6.08, 0.3)];
      for (const way of [-1, 1]) to.panel(spoke, 0x8d9296, [way, 0, 0]);
    }
  }
  const bar = (width: number, [y0, z0]: readonly [number, number], [y1, z1]: readonly [number, number]) => {
    if (!isSimple) return to.beam([x, y0, z0], [x, y1, z1], width, width, color);
    const [up, back] = [
      ((z1 - z0) * width) / 2 / Math.hypot(y1 - y0, z1 - z0),
      ((y1 - y0) * width) / 2 / Math.hypot(y1 - y0, z1 - z0),
    ];
    const sheet: Point[] = [
      [x, y0 + up, z0 - back],
      [x, y1 + up, z1 - back],
      [x, y1 - up, z1 + back],
      [x, y0 - up, z0 + back],
    ];
    for (const way of [-1, 1]) to.panel(sheet, color, [way, 0, 0]);
  };
  bar(0.04, [0.34, -0.52], [0.36, -0.05]);
  bar(0.04, [0.36, -0.05], [0.85, -0.15]);
  bar(0.04, [0.8, -0.15], [0.85, 0.42]);
  bar(0.045, [0.36, -0.05], [0.85, 0.42]);
  // The fork and the stem are one bar, up to the handlebar.
  bar(0.035, [1, 0.4], [0.34, 0.52]);
  to.box(x - 0.06, 0.88, -0.24, x + 0.06, 0.93, -0.06, rubber);
  to.box(x - 0.25, 0.98, 0.4, x + 0.25, 1.01, 0.44, 0x2a2a2a);
}

/** Adds a traffic light that cars see from -z, and walkers from the other side. */
export function addTrafficLight(to: ColorMeshBuilder): void {
  const black = 0x23262a;
  to.ring(0, 0, -0.1, 3.4, 0.065, 0.055, 6, 0x50555a);
  to.box(-0.16, 2.2, -0.24, 0.16, 3.15, -0.06, black);
  to.box(-0.24, 2.1, -0.07, 0.24, 3.25, -0.05, black);
  // The road has green, so walkers have to wait.
  for (const [y, color, light] of [
    [2.98, 0x4a1512, 0],
    [2.68, 0x4a3812, 0],
    [2.38, 0x10c860, 0.375],
  ])
    to.box(-0.09, y - 0.09, -0.27, 0.09, y + 0.09, -0.24, color, shining(light));
  to.box(-0.12, 1.55, 0.06, 0.12, 2, 0.2, black);
  to.box(-0.08, 1.82, 0.2, 0.08, 1.94, 0.22, 0xd8261c, shining(0.5));
  to.box(-0.08, 1.62, 0.2, 0.08, 1.74, 0.22, 0x3c3f42);
  to.box(-0.06, 1, -0.12, 0.06, 1.2, -0.05, 0xe2c21c);
}
