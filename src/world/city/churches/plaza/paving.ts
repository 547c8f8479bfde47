import type { Point } from "../../../mesh/polygons";
import type { WorldLayout } from "../../../records";
import { type AtlasMeshBuilder, modernCellSpec } from "../../mesh/atlasMeshBuilder";
import { ModernCell } from "../../atlas/modernCells";
import {
  clearOfRoads,
  concreteMuseum,
  cornerAcross,
  platform,
  plaza,
  plazaCorner,
  type PlazaFrame,
  plazaSteps,
  plazaToWorld,
} from "../../sites/plaza";

/** Height of the ground, counted from the square's paving: negative where it lies below. */
export type GroundBelow = (along: number, across: number) => number;
type Ends = readonly [from: number, to: number];
type Spot = readonly [along: number, across: number];

export const pavingColour = 0xc4bdb0;
const stripeColour = 0xaaa396;
const otherStepColour = 0xb9b2a5;
const wallColour = 0xb7a98d;

const slabs = modernCellSpec(ModernCell.PFLASTER, 3);
const smallSlabs = modernCellSpec(ModernCell.PFLASTER, 1.5);
const stepSides = modernCellSpec(ModernCell.BETON, 2, 0.3);
const retainingWall = modernCellSpec(ModernCell.BETON, 2.4, 1.2);

/** Height of the paving above the square, so that it covers any pavement that other parts of the city lay there. */
const pavingY = 0.012;
const stripeY = 0.016;

const { treadM, riseM, count } = plazaSteps;
const stairM = treadM * count;
const {
  along: [px0, px1],
  across: [pz0, pz1],
  cornerM,
} = platform;
const {
  along: [x0, x1],
  across: [z0, z1],
  westAcross: [, westZ1],
} = plaza;
/** Distance of the kerb from the middle of the road, in metres. */
const kerbZ = 5.7;
/** Place along the square from which it is wider, behind the museum. */
const wideX = px0 - stairM;

/** Level paving over a rectangle of the square. */
export function pavingQuad(
  b: AtlasMeshBuilder,
  [fromX, toX]: Ends,
  [fromZ, toZ]: Ends,
  y: number,
  colour = pavingColour,
  cell = slabs,
): void {
  pavingFace(
    b,
    [
      [fromX, fromZ],
      [toX, fromZ],
      [toX, toZ],
      [fromX, toZ],
    ],
    y,
    colour,
    cell,
  );
}

export function pavingFace(
  b: AtlasMeshBuilder,
  outline: readonly Spot[],
  y: number,
  colour = pavingColour,
  cell = slabs,
): void {
  b.poly(
    outline.map(([x, z]) => [x, y, z]),
    colour,
    cell,
    { inside: [outline[0][0], y - 1, outline[0][1]] },
  );
}

export function plazaPavingFaces(b: AtlasMeshBuilder, lat: number): void {
  roadside(b);
  pavingFace(
    b,
    [
      [-196, z0],
      [wideX, z0],
      [wideX, westZ1],
      [x0, westZ1],
      [x0, 16],
    ],
    pavingY,
  );
  pavingQuad(b, [wideX, x1], [z0, lat + pz0], pavingY);
  pavingQuad(b, [wideX, px0], [lat + pz0, lat + pz1], pavingY);
  pavingQuad(b, [wideX, x1], [lat + pz1, z1], pavingY);
  pavingQuad(b, [px1, x1], [lat + pz0, lat + pz1], pavingY);
  for (const x of [-193, -169, -145, -121])
    pavingQuad(b, [x, x + 0.8], [8.05, 149.4], stripeY, stripeColour, modernCellSpec(ModernCell.PFLASTER, 1));
  for (const [x, inX] of [
    [px0, 1],
    [px1, -1],
  ]) {
    for (const [z, inZ] of [
      [lat + pz0, 1],
      [lat + pz1, -1],
    ])
      pavingFace(
        b,
        [
          [x, z],
          [x + inX * cornerM, z],
          [x, z + inZ * cornerM],
        ],
        pavingY,
      );
  }
}

/** A walkway with its kerb, as houses have one before them. */
function roadside(b: AtlasMeshBuilder): void {
  const bendX = -184;
  const outline: readonly Spot[] = [
    [-196, z0],
    [bendX, kerbZ],
    [x1, kerbZ],
    [x1, z0],
  ];
  pavingFace(b, outline, pavingY);
  for (let i = 1; i < outline.length; i++) {
    const [[px, pz], [qx, qz]] = [outline[i - 1], outline[i]];
    b.poly(
      [
        [px, -0.5, pz],
        [qx, -0.5, qz],
        [qx, pavingY, qz],
        [px, pavingY, pz],
      ],
      stripeColour,
      retainingWall,
      { inside: [0, 0, z1] },
    );
  }
}

const granite = modernCellSpec(ModernCell.KIES, 0.9);
const gutter = modernCellSpec(ModernCell.PFLASTER, 0.5);
const [graniteColour, gutterColour] = [0xc8c5be, 0x6e6c68];
/** Width of the gutter between the joining road's asphalt and its kerb, and height of that kerb. */
const [gutterM, kerbHighM] = [0.68, 0.1];
const [kerbStoneM, rampM] = [0.22, 2];
/** Distance from the road's kerb at which the steps begin. */
const fromKerbM = 1;

/**
 * Paving between the square and a road that runs into the route: up to that road's kerb, and by steps down to the lawn.
 */
export function roadCorner(b: AtlasMeshBuilder, world: WorldLayout, frame: PlazaFrame, below: GroundBelow): void {
  const corner = plazaCorner(world);
  if (!corner) return;
  const { along, kerb, inner } = corner;
  // Height of the nearest road at each point of the kerb, which rises as far above it as elsewhere. Without this kerb,
  // the joining road would end in grass.
  const roads = along.map(
    (at, i) => (world.field.near(...plazaToWorld(frame, at, kerb[i]))?.footAlt ?? frame.y) - frame.y,
  );
  const top = (i: number) => roads[i] + kerbHighM;
  const strip = (i: number, outer: (i: number) => Point, back: (i: number) => Point, colour: number, cell = slabs) => {
    const points = [outer(i - 1), outer(i), back(i), back(i - 1)];
    b.poly(points, colour, cell, { inside: [points[0][0], -5, points[0][2]] });
  };
  const on =
    (m: number, isFlat = false) =>
    (i: number): Point => [along[i], isFlat ? pavingY : top(i), Math.min(inner[i], kerb[i] + m)];
  for (let i = 1; i < along.length; i++) {
    if (along[i] === along[i - 1]) continue;
    const foot = (at: number): Point => [along[at], roads[at] - 0.5, kerb[at]];
    b.poly([foot(i - 1), foot(i), on(0)(i), on(0)(i - 1)], graniteColour, granite, { inside: [along[i], 0, z1] });
    strip(
      i,
      (at) => [along[at], roads[at] + 0.006, kerb[at] - gutterM],
      (at) => [along[at], roads[at] + 0.01, kerb[at]],
      gutterColour,
      gutter,
    );
    strip(i, on(0), on(kerbStoneM), graniteColour, granite);
    strip(i, on(kerbStoneM), on(kerbStoneM + rampM, true), pavingColour);
    strip(i, on(kerbStoneM + rampM, true), on(Infinity, true), pavingColour);
  }

  const last = along.indexOf(x0);
  const [from, to]: Spot[] = [
    [along[0], kerb[0]],
    [x0, inner[last]],
  ];
  const lengthM = Math.hypot(to[0] - from[0], to[1] - from[1]);
  const [fromX, fromZ] = plazaToWorld(frame, ...from);
  const [toX, toZ] = plazaToWorld(frame, ...to);
  const foot = Math.min(below(...from), below(...to)) - 0.2;
  b.frame(fromX, frame.y, fromZ, -Math.atan2(toZ - fromZ, toX - fromX));
  b.poly(
    [
      [0, foot, 0],
      [lengthM, foot, 0],
      [lengthM, pavingY, 0],
      [0, pavingY, 0],
    ],
    otherStepColour,
    stepSides,
    { inside: [0, 0, -5] },
  );
  for (const k of [1, 2])
    b.box(
      fromKerbM,
      foot,
      (k - 1) * treadM,
      lengthM,
      -k * riseM,
      k * treadM,
      k === 1 ? otherStepColour : pavingColour,
      stepSides,
      { top: smallSlabs, skip: ["-y", "-z"] },
    );
}

/** Steps up to the platform's front and to its west side. */
export function platformSteps(b: AtlasMeshBuilder, lat: number): void {
  for (let k = 0; k < count; k++) {
    const outM = (count - k) * treadM;
    const top = (k + 1) * riseM;
    const colour = k % 2 === 0 ? pavingColour : otherStepColour;
    b.box(px0 + cornerM, 0, lat + pz0 - outM, px1 - cornerM, top, lat + pz0, colour, stepSides, {
      top: smallSlabs,
      skip: ["-y", "+z"],
    });
    b.box(px0 - outM, 0, lat + pz0 + cornerM, px0, top, lat + pz1 - cornerM, colour, stepSides, {
      top: smallSlabs,
      skip: ["-y", "+x"],
    });
  }
}

/** Wall that holds the square above lower ground. */
export function plazaEdgeWall(b: AtlasMeshBuilder, below: GroundBelow): void {
  // All pieces of the wall look away from this point, those of the inner corner as well.
  const inside: Point = [-50, 0, 100];
  const outline: readonly Spot[] = [
    [x0, cornerAcross],
    [x0, westZ1],
    [wideX, westZ1],
    [wideX, z1],
    [x1, z1],
    [x1, z0],
  ];
  for (let i = 1; i < outline.length; i++) {
    const [from, to] = [outline[i - 1], outline[i]];
    const pieces = Math.ceil(Math.hypot(to[0] - from[0], to[1] - from[1]) / 10);
    const at = (piece: number): Spot => [
      from[0] + ((to[0] - from[0]) * piece) / pieces,
      from[1] + ((to[1] - from[1]) * piece) / pieces,
    ];
    for (let piece = 0; piece < pieces; piece++) {
      const [p, q] = [at(piece), at(piece + 1)];
      b.poly(
        [
          [p[0], below(...p), p[1]],
          [q[0], below(...q), q[1]],
          [q[0], 0.02, q[1]],
          [p[0], 0.02, p[1]],
        ],
        wallColour,
        retainingWall,
        { inside },
      );
    }
  }
}

/** Parapet above the river's meadow, beyond the houses. */
export function riverParapet(b: AtlasMeshBuilder): void {
  b.box(x1 - 0.4, 0, 38, x1, 0.8, z1, wallColour, retainingWall);
  b.box(x1 - 0.5, 0.8, 37.9, x1 + 0.1, 0.92, z1 + 0.1, otherStepColour, smallSlabs, { skip: [] });
}

/** Stairs from behind the cathedral down to the ground. */
export function rearStair(b: AtlasMeshBuilder, below: GroundBelow): void {
  const foot = Math.min(0.1, below(-15, 184) + 0.4);
  const steps = Math.max(2, Math.round(-foot / 0.17));
  for (let j = 0; j < steps; j++) {
    b.box(-40, foot - 0.3, z1 + 0.4 * j, 10, (foot * j) / steps, z1 + 0.4 * (j + 1), pavingColour, stepSides, {
      top: smallSlabs,
      skip: ["-y", "-z"],
    });
  }
}

/** Paving before the concrete museum, up to where a road passes. It lies on the highest ground there. */
export function forecourt(b: AtlasMeshBuilder, world: WorldLayout, frame: PlazaFrame, groundAt: GroundBelow): void {
  const [from, to, near, far] = [-356, -278, 98, concreteMuseum.across[0]];
  /** Edge of the paving towards the road, for a place across the square. */
  const edge = (across: number): Spot => {
    let along = to;
    while (along > from && clearOfRoads(world, frame, along - 0.5, across)) along -= 0.5;
    return [along, across];
  };
  const edges = Array.from({ length: 6 }, (_, i) => edge(near + ((far - near) * i) / 5));
  let highest = -Infinity;
  for (let along = from; along <= to; along += 6)
    for (const across of [near, (near + far) / 2, far]) highest = Math.max(highest, groundAt(along, across));
  const y = highest + 0.06;
  for (let i = 1; i < edges.length; i++)
    pavingFace(b, [edges[i - 1], edges[i], [to, edges[i][1]], [to, edges[i - 1][1]]], y);
  const outline = [...edges, [to, far], [to, near], edges[0]] as const;
  for (let i = 1; i < outline.length; i++) {
    const [[px, pz], [qx, qz]] = [outline[i - 1], outline[i]];
    b.poly(
      [
        [px, y - 0.5, pz],
        [qx, y - 0.5, qz],
        [qx, y, qz],
        [px, y, pz],
      ],
      wallColour,
      retainingWall,
      { inside: [(from + to) / 2, y, (near + far) / 2] },
    );
  }
}
