import type { Point } from "../../../mesh/polygons";
import { FacetMeshBuilder } from "../../mesh/facetMeshBuilder";
import type { TrainKind } from "./trainTimetable";

/**
 * Kinds of light that shine at night. Each vertex carries its number as texture coordinate `u`, though there is no
 * texture.
 */
export const trainLights = { none: 0, window: 1, head: 2, tail: 3 } as const;

type Section = readonly (readonly [right: number, height: number])[];

const floorY = 0.95;
const trainSection: Section = [
  [-1.45, floorY],
  [1.45, floorY],
  [1.45, 3.45],
  [1.15, 4.1],
  [-1.15, 4.1],
  [-1.45, 3.45],
];
/** Sides of this cross-section that lean in below the roof. */
const shoulders = [2, 4];
const scaled = (across: number, up: number): Section =>
  trainSection.map(([z, y]) => [z * across, floorY + (y - floorY) * up]);

const wheelGrey = 0x2a2c2e;
const dark = 0x1c242c;
const pane = 0x2b3946;
const seam = 0x7c8186;
const middle: Point = [0, 2.5, 0];
const endX = 12.2;
const doorX = 7.6;

/** One car around the origin, its front towards +x. */
export function buildTrainCar(kind: TrainKind, isHead: boolean, detailed: boolean): FacetMeshBuilder {
  const car = new FacetMeshBuilder();
  undercarriage(car, isHead, detailed);
  const bodyEnd = !isHead ? endX : kind.spitz ? 5.5 : 10.9;
  loftSection(car, -endX, bodyEnd, trainSection, trainSection, kind.koerper, kind.dach);
  if (isHead && kind.spitz) pointedNose(car, kind);
  else if (isHead) bluntFront(car, kind);
  walls(car, kind, isHead, detailed);
  if (detailed) roof(car, kind, isHead);
  return car;
}

function undercarriage(car: FacetMeshBuilder, isHead: boolean, detailed: boolean): void {
  for (const x of [-9, 9]) {
    car.box(x - 1.5, 0.12, -1.25, x + 1.5, floorY, 1.25, wheelGrey);
    if (!detailed) continue;
    for (const side of [-1, 1]) for (const axle of [x - 1.1, x + 1.1]) wheel(car, axle, side);
  }
  car.box(-endX, 0.75, -1.35, isHead ? 11.8 : endX, 1, 1.35, wheelGrey);
}

function wheel(car: FacetMeshBuilder, x: number, side: number): void {
  const rim = Array.from({ length: 10 }, (_, k): Point => [
    x + 0.44 * Math.cos((k * Math.PI) / 5),
    0.5 + 0.44 * Math.sin((k * Math.PI) / 5),
    side * 1.27,
  ]);
  car.flaecheAussen(rim, null, 0x55585b, middle);
}

/** A closed piece of body between two cross-sections. */
function loftSection(
  car: FacetMeshBuilder,
  x0: number,
  x1: number,
  a: Section,
  b: Section,
  hex: number,
  top: number,
): void {
  const at = (x: number, section: Section) => section.map(([z, y]): Point => [x, y, z]);
  const count = a.length;
  const sides = a.map((_, i) => [i, (i + 1) % count, count + ((i + 1) % count), count + i]);
  const points = [...at(x0, a), ...at(x1, b)];
  car.hull(
    points,
    [...sides.filter((_, i) => !shoulders.includes(i)), a.map((_, i) => i), a.map((_, i) => count + i)],
    hex,
    { top },
  );
  car.hull(
    points,
    shoulders.map((i) => sides[i]),
    top,
  );
}

function pointedNose(car: FacetMeshBuilder, { koerper, dach }: TrainKind): void {
  const [shoulder, brow, tip] = [scaled(0.9, 0.86), scaled(0.6, 0.6), scaled(0.22, 0.28)];
  loftSection(car, 5.5, 8.6, trainSection, shoulder, koerper, dach);
  loftSection(car, 8.6, 11, shoulder, brow, koerper, dark);
  loftSection(car, 11, 12.6, brow, tip, koerper, koerper);
  for (const z of [-0.62, 0.62]) lamp(car, 11.35, 1.32, z, trainLights.head);
}

function bluntFront(car: FacetMeshBuilder, { koerper, dach, band }: TrainKind): void {
  loftSection(car, 10.9, endX, trainSection, scaled(0.94, 0.97), koerper, dach);
  const x = endX + 0.02;
  car.flaecheAussen(
    [
      [x, 2.3, -1.15],
      [x, 2.3, 1.15],
      [x, 3.55, 1.05],
      [x, 3.55, -1.05],
    ],
    null,
    dark,
    middle,
  );
  car.flaecheAussen(
    [
      [x, 1.05, -1.3],
      [x, 1.05, 1.3],
      [x, 1.45, 1.3],
      [x, 1.45, -1.3],
    ],
    null,
    band,
    middle,
  );
  for (const side of [-1, 1]) {
    lamp(car, endX, 1.6, side * 0.95, trainLights.head);
    lamp(car, endX, 1.6, side * 0.6, trainLights.tail);
  }
}

function lamp(car: FacetMeshBuilder, x: number, y: number, z: number, light: number): void {
  const hex = light === trainLights.tail ? 0x8a1a12 : 0xf2f0e6;
  const front = x + 0.06;
  const [left, right, low, high] = [z - 0.16, z + 0.16, y - 0.09, y + 0.09];
  lit(
    car,
    [
      [front, low, left],
      [front, low, right],
      [front, high, right],
      [front, high, left],
    ],
    hex,
    light,
    [x - 0.07, y, z],
  );
  lit(
    car,
    [
      [x - 0.2, high, left],
      [x - 0.2, high, right],
      [front, high, right],
      [front, high, left],
    ],
    hex,
    light,
    [x - 0.07, y, z],
  );
}

function lit(car: FacetMeshBuilder, points: readonly Point[], hex: number, light: number, from: Point): void {
  car.flaecheAussen(
    points,
    points.map(() => [light, 0] as const),
    hex,
    from,
  );
}

/** Stripes, windows in a dark band, and doors with dark joints around them, all a little in front of the body. */
function walls(car: FacetMeshBuilder, { spitz, band, tuer }: TrainKind, isHead: boolean, detailed: boolean): void {
  const toX = isHead && spitz ? 5.5 : endX;
  const windowM = detailed ? 1.75 : 3.5;
  const doors = isHead ? [-doorX] : [-doorX, doorX];
  for (const side of [-1, 1]) {
    const panel = (x0: number, x1: number, y0: number, y1: number, hex: number, light: number, outM = 0) => {
      const z = side * (1.465 + outM);
      lit(
        car,
        [
          [x0, y0, z],
          [x1, y0, z],
          [x1, y1, z],
          [x0, y1, z],
        ],
        hex,
        light,
        middle,
      );
    };
    panel(-endX, toX, 1.5, 1.78, band, trainLights.none);
    panel(-endX, toX, 3.2, 3.32, band, trainLights.none);
    panel(-endX + 0.35, toX - 0.35, 1.98, 3.07, dark, trainLights.none);
    for (let x = -11; x + windowM < toX - 0.8; x += windowM + 0.35) {
      if (Math.abs(Math.abs(x + windowM / 2) - doorX) >= 1.6)
        panel(x, x + windowM, 2.1, 2.95, pane, trainLights.window, 0.01);
    }
    for (const x of doors) {
      panel(x - 0.78, x + 0.78, 1, 3.2, wheelGrey, trainLights.none, 0.01);
      for (const leaf of [x - 0.355, x + 0.355]) {
        panel(leaf - 0.335, leaf + 0.335, 1.04, 3.15, tuer, trainLights.none, 0.02);
        if (detailed) panel(leaf - 0.22, leaf + 0.22, 1.75, 2.95, pane, trainLights.window, 0.03);
      }
    }
    // A gutter along the roof's edge, and joints between the sheets of the roof.
    panel(-endX, toX, 3.41, 3.47, wheelGrey, trainLights.none, 0.02);
    if (!detailed) continue;
    for (let x = -endX + 4.85; x < toX - 1; x += 4.85) {
      const at = (along: number, y: number, out: number): Point => [along, y, side * out];
      car.flaecheAussen(
        [at(x, 3.5, 1.437), at(x + 0.06, 3.5, 1.437), at(x + 0.06, 4.08, 1.169), at(x, 4.08, 1.169)],
        null,
        seam,
        middle,
      );
    }
  }
}

/** What stands on the roof, and what joins one car to the next. */
function roof(car: FacetMeshBuilder, { dach }: TrainKind, isHead: boolean): void {
  for (const x of isHead ? [-endX - 0.3] : [-endX - 0.3, endX]) car.box(x, 1, -1.15, x + 0.3, 3.6, 1.15, wheelGrey);
  for (const x of isHead ? [-6] : [-8, 5]) car.box(x - 1.4, 4.1, -0.8, x + 1.4, 4.34, 0.8, dach);
  if (isHead) return;
  const open = { ohneEnden: true };
  car.balken([-3, 4.1, 0], [-1.6, 5, 0], 0.08, 0.08, wheelGrey, open);
  car.balken([-1.6, 5, 0], [-0.4, 5.6, 0], 0.08, 0.08, wheelGrey, open);
  car.box(-0.6, 5.55, -0.9, -0.2, 5.65, 0.9, wheelGrey);
}
