import { type Chance, chance } from "../kit/chance";
import { coarseBall } from "../kit/growth/ball";
import { addBlade } from "../kit/growth/blades";
import { addFlower } from "../kit/growth/flower";
import { addVertex, emptyMesh, type Mesh } from "../kit/mesh";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import { plus, type Point, unit } from "../kit/vectors";

export interface TuftForm {
  blades: number;
  heightM: number;
  halfM: number;
  /** Radius of the spot that it grows on. */
  footM: number;
  /** How far blades lean out, and bend over, in radians. */
  lean: number;
  bend: number;
  leaves: Ramp;
  /** Stalks with something on top. */
  heads?: Heads;
  /** Also drawn where only fronts are seen. */
  isSolid?: boolean;
}

interface Heads {
  count: number;
  heightM: number;
  colours: Ramp;
  shape: "ball" | "ear" | "cup" | "daisy" | "spike" | "mace";
  sizeM: number;
}

/** Grass, reed and flowers: drawn from both sides, so that one triangle is enough for a blade. */
export function tuft(name: string, form: TuftForm): Part[] {
  const draw = chance(name);
  const { blades, heightM, halfM, footM, lean, bend, leaves, heads, isSolid } = form;
  const green = emptyMesh();
  const onFoot = (i: number, all: number): { at: Point; heading: number; out: number } => {
    const [out, turn] = [Math.sqrt((i + 0.5) / all), i * 2.39996 + draw.between(-0.4, 0.4)];
    return { at: [Math.cos(turn) * out * footM, 0, Math.sin(turn) * out * footM], heading: turn + draw.between(-0.7, 0.7), out };
  };
  for (let i = 0; i < blades; i++) {
    const { at, heading, out } = onFoot(i, blades);
    const leaning = lean * out * draw.between(0.6, 1.3);
    addBlade(green, {
      from: at, heading, lengthM: heightM * draw.between(0.7, 1.12) * (1 + 0.2 * leaning), halfM, rise: Math.PI / 2 - leaning, bend: bend * draw.between(0.5, 1.3),
      segments: 2, widest: 0.3, shades: [0.1, draw.between(0.65, 1)], isSolid,
    });
  }
  const parts: Part[] = [{ material: "grass", mesh: green, paint: { ramp: leaves } }];
  if (!heads) return parts;
  const tops = emptyMesh();
  for (let i = 0; i < heads.count; i++) {
    const { at, heading, out } = onFoot(i, heads.count);
    const stalkM = heads.heightM * draw.between(0.72, 1);
    const leaning = 0.14 * out * stalkM;
    const top: Point = [at[0] + Math.cos(heading) * leaning, stalkM - heads.sizeM * 0.5, at[2] + Math.sin(heading) * leaning];
    addStalk(green, at, top, heads.heightM);
    addHead(tops, draw, top, heads, heading);
  }
  // Dark leaves are lifted, and reed-mace would glow.
  return [...parts, { material: heads.shape === "mace" ? "kolben" : "leaves_bluete", mesh: tops, paint: { ramp: heads.colours } }];
}

function addStalk(mesh: Mesh, from: Point, to: Point, heightM: number): void {
  const half = Math.max(0.004, 0.006 * heightM);
  // Its foot stands among leaves, so it may be the thin end.
  const turn = 9 * (from[0] + from[2]) / half;
  const [x, z] = [half * Math.cos(turn), half * Math.sin(turn)];
  const corners: Point[] = [from, plus(to, [x, 0, z]), plus(to, [-x, 0, -z])];
  mesh.indices.push(...corners.map((corner) => addVertex(mesh, corner, [0, 1, 0], 0.45)));
}

function addHead(mesh: Mesh, draw: Chance, at: Point, { shape, sizeM }: Heads, heading: number): void {
  const shade = draw();
  const size = sizeM * draw.between(0.8, 1.15);
  const solid = (across: number, up: number, lift = 0) => {
    for (const corners of coarseBall(shade * 9)) {
      mesh.indices.push(...corners.map(([x, y, z]) => addVertex(mesh, plus(at, [x * across, y * up + lift, z * across]), unit([x, y + 0.6, z]), shade * 0.6 + 0.3 * (y > 0 ? 1 : 0))));
    }
  };
  if (shape === "ball") solid(size * 0.5, size * 0.5);
  if (shape === "mace") solid(size * 0.085, size * 0.5);
  if (shape === "ear") solid(size * 0.14, size * 0.5);
  if (shape === "spike") solid(size * 0.11, size * 0.5, -size * 0.25);
  if (shape === "cup") solid(size * 0.5, size * 0.34);
  if (shape === "daisy") {
    const facing = unit([0.75 * Math.cos(heading), 1, 0.75 * Math.sin(heading)]);
    addFlower(mesh, at, facing, { sizeM: size, petals: 5, heart: 0.32 });
  }
}
