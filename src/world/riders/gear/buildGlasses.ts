import {
  BoxGeometry,
  type BufferGeometry,
  CatmullRomCurve3,
  MathUtils,
  MeshPhysicalMaterial,
  SphereGeometry,
  Vector3,
} from "three";
import { linearColour, type LinearColour } from "../../../core/colour";
import { smoothStep } from "../../../core/easing";
import { clamp } from "../../../core/numbers";
import { colourDistance, type KitColors } from "../kitColors";
import { fitToHead, type HeadFit } from "./headFits";
import { sweepRect } from "./sweeps";
import { type FourCorners, TriBuilder } from "./triBuilder";

const darkTip = 0x1d2024;
const pad = linearColour(0x7d848c);
const grey = (light: number): LinearColour => [light, light, light];

/** Finds a point on the glass around a head: `u` from −1 to 1 across, `v` from 0 at the cheeks to 1 at the brow. */
export function lensPoint(u: number, v: number, head: Vector3): Vector3 {
  const angle = u * 74 * MathUtils.DEG2RAD;
  const aside = Math.abs(Math.sin(angle) * 0.091);
  const top = 0.019 - 0.0045 * u * u;
  // Room for the nose, and for the cheeks.
  const bottom = -0.041 + 0.025 * (1 - smoothStep(0.008, 0.027, aside)) + 0.03 * smoothStep(0.052, 0.09, aside);
  const bulge = 0.0035 * Math.sin(Math.PI * v) + 0.006 * (v - 0.5);
  return new Vector3(
    Math.sin(angle) * (0.091 + bulge),
    bottom + (top - bottom) * v,
    0.006 + Math.cos(angle) * (0.112 + bulge),
  ).add(head);
}

function lensNormal(u: number, v: number, head: Vector3): Vector3 {
  const step = 0.002;
  const across = lensPoint(u + step, v, head).sub(lensPoint(u - step, v, head));
  const up = lensPoint(u, clamp(v + step, 0, 1), head).sub(lensPoint(u, clamp(v - step, 0, 1), head));
  const normal = across.cross(up).normalize();
  const { x, z } = lensPoint(u, v, head).sub(head);
  return normal.x * x + normal.z * (z - 0.006) < 0 ? normal.negate() : normal;
}

/** Place of a column across the glass, from −1 to 1. Columns are denser in the middle, where the nose is. */
const column = (i: number, count: number): number => {
  const x = -1 + (2 * i) / count;
  return x * (0.5 + 0.5 * x * x);
};

export interface Glasses {
  lens: BufferGeometry;
  frame: BufferGeometry;
  /** The left one first. */
  temples: readonly BufferGeometry[];
}

/** Sunglasses that reach around the head. The lens is grey: its tint is up to the caller. */
export function buildGlasses(
  { frame: frameColour, accent }: KitColors,
  head: Vector3,
  isHigh: boolean,
  fit?: HeadFit,
): Glasses {
  const tip = linearColour(colourDistance(frameColour, darkTip) > 0.5 ? darkTip : accent);
  const colour = linearColour(frameColour);
  const frame = new TriBuilder();
  /** Point just in front of the glass. */
  const onLens = (u: number, v: number) => lensPoint(u, v, head).addScaledVector(lensNormal(u, v, head), 0.0012);

  const barSteps = isHigh ? 26 : 8;
  const bar = Array.from({ length: barSteps + 1 }, (_, i) =>
    onLens(1.005 * column(i, barSteps), 1).add(new Vector3(0, 0.0016, 0)),
  );
  sweepRect(frame, bar, {
    up: new Vector3(0, 1, 0),
    width: 0.0036,
    height: (share) => 0.0048 + 0.0012 * Math.cos(Math.PI * (share - 0.5)),
    colour,
  });

  const temples = [1, -1].map((side) => {
    const sideSteps = isHigh ? 5 : 2;
    const heights = Array.from({ length: sideSteps + 1 }, (_, i) => 1 - (0.8 * i) / sideSteps);
    sweepRect(
      frame,
      heights.map((v) => onLens(1.01 * side, v)),
      { up: heights.map((v) => lensNormal(1.01 * side, v, head)), width: 0.0065, height: 0.0042, colour },
    );

    const hinge = lensPoint(1.01 * side, 0.9, head);
    const beside = ([x, y, z]: readonly number[]) => new Vector3(side * x, y, z).add(head);
    const way = [
      [0.0915, 0.0145, 0.011],
      [0.0955, 0.0155, -0.016],
      [0.0925, 0.0115, -0.04],
      [0.08, 0.0005, -0.058],
      [0.068, -0.013, -0.068],
    ];
    const steps = isHigh ? 16 : 4;
    const points = new CatmullRomCurve3([
      hinge.clone().add(new Vector3(side * 0.002, 0, 0)),
      ...way.map(beside),
    ]).getPoints(steps);
    const rigid = Math.round(0.62 * steps);
    const temple = new TriBuilder();
    const arm = (from: number, to: number, width: number, thicker: number, of: LinearColour) =>
      sweepRect(temple, points.slice(from, to + 1), {
        up: new Vector3(0, 1, 0),
        width,
        height: (share) => 0.0095 - (0.004 * (from + share * (to - from))) / steps + thicker,
        colour: of,
      });
    arm(0, rigid, 0.0032, 0, colour);
    arm(rigid, steps, 0.0038, 0.0006, tip);
    if (isHigh) {
      frame.addGeometry(
        new BoxGeometry(0.004, 0.007, 0.008).translate(hinge.x + side * 0.0025, hinge.y, hinge.z - 0.002),
        colour,
      );
      frame.addGeometry(
        new SphereGeometry(1, 8, 6)
          .scale(0.0028, 0.007, 0.0045)
          .rotateZ(side * 0.35)
          .translate(head.x + side * 0.0125, head.y - 0.02, head.z + 0.106),
        pad,
      );
    }
    return temple.build(1);
  });
  const fitted = (geometry: BufferGeometry) => fitToHead(geometry, head, fit);
  return { lens: fitted(buildLens(head, isHigh)), frame: fitted(frame.build(1)), temples: temples.map(fitted) };
}

function buildLens(head: Vector3, isHigh: boolean): BufferGeometry {
  const builder = new TriBuilder();
  const [columns, rows] = isHigh ? [30, 5] : [8, 2];
  const corner = (i: number, j: number) => {
    const [u, v] = [column(i, columns), j / rows];
    const normal = lensNormal(u, v, head);
    const front = lensPoint(u, v, head);
    return { front, back: front.clone().addScaledVector(normal, -0.0019), normal, behind: normal.clone().negate() };
  };
  const corners = Array.from({ length: columns + 1 }, (_, i) =>
    Array.from({ length: rows + 1 }, (_, j) => corner(i, j)),
  );
  type Corner = ReturnType<typeof corner>;
  const face = (cell: readonly Corner[], side: "front" | "back", normal: "normal" | "behind", light: number) =>
    builder.quad(
      cell.map((at) => at[side]) as unknown as FourCorners,
      cell.map((at) => at[normal]) as unknown as FourCorners,
      grey(light),
    );
  const edge = (from: Corner, to: Corner, inner: Corner) =>
    builder.quad(
      [from.front, to.front, to.back, from.back],
      from.front.clone().sub(inner.front).normalize(),
      grey(0.85),
    );
  for (let i = 0; i < columns; i++) {
    for (let j = 0; j < rows; j++) {
      const cell = [corners[i][j], corners[i + 1][j], corners[i + 1][j + 1], corners[i][j + 1]];
      face(cell, "front", "normal", 0.5 + 0.5 * (1 - (j + 0.5) / rows));
      if (isHigh) face(cell, "back", "behind", 0.22);
    }
    if (!isHigh) continue;
    edge(corners[i][0], corners[i + 1][0], corners[i][1]);
    edge(corners[i][rows], corners[i + 1][rows], corners[i][rows - 1]);
  }
  for (let j = 0; isHigh && j < rows; j++) {
    edge(corners[0][j], corners[0][j + 1], corners[1][j]);
    edge(corners[columns][j], corners[columns][j + 1], corners[columns - 1][j]);
  }
  return builder.build(1);
}

/** Creates the material for glass that the camera comes close to. Other glass has its colour in its vertices. */
export const lensMaterial = ({ lens }: KitColors): MeshPhysicalMaterial =>
  new MeshPhysicalMaterial({
    color: lens,
    vertexColors: true,
    metalness: 0.85,
    roughness: 0.07,
    clearcoat: 1,
    clearcoatRoughness: 0.05,
    iridescence: 0.35,
    iridescenceIOR: 1.6,
    envMapIntensity: 1.6,
  });
