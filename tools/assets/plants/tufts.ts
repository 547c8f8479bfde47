import { goldenAngle } from "../../../src/core/numbers";
import { type Chance, chance } from "../kit/chance";
import { coarseBall } from "../kit/growth/ball";
import { addBlade } from "../kit/growth/blades";
import { addFlorets } from "../kit/growth/florets";
import { addFlower } from "../kit/growth/flower";
import { addVertex, emptyMesh, type Mesh } from "../kit/mesh";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import { cross, plus, type Point, times, unit } from "../kit/vectors";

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
  /** Stalks with an ear or a flower on top. */
  heads?: Heads;
  /** Whether blades also get a back, for where the program draws only the fronts of triangles. */
  isSolid?: boolean;
}

interface Heads {
  count: number;
  heightM: number;
  colours: Ramp;
  shape: "ear" | "spike" | "brush" | "poppy" | "daisy" | "mace";
  sizeM: number;
}

/** Grass, reed and flowers. The program mostly draws both sides of a triangle, so blades need no back. */
export function tuft(name: string, form: TuftForm): Part[] {
  const draw = chance(name);
  const { blades, heightM, halfM, footM, lean, bend, leaves, heads, isSolid } = form;
  const green = emptyMesh();
  const onFoot = (i: number, all: number): { at: Point; heading: number; out: number } => {
    const [out, turn] = [Math.sqrt((i + 0.5) / all), i * goldenAngle + draw.between(-0.4, 0.4)];
    return {
      at: [Math.cos(turn) * out * footM, 0, Math.sin(turn) * out * footM],
      heading: turn + draw.between(-0.7, 0.7),
      out,
    };
  };
  for (let i = 0; i < blades; i++) {
    const { at, heading, out } = onFoot(i, blades);
    const leaning = lean * out * draw.between(0.6, 1.3);
    addBlade(green, {
      from: at,
      heading,
      lengthM: heightM * draw.between(0.7, 1.12) * (1 + 0.2 * leaning),
      halfM,
      rise: Math.PI / 2 - leaning,
      bend: bend * draw.between(0.5, 1.3),
      segments: 2,
      widest: 0.3,
      shades: [0.1, draw.between(0.65, 1)],
      isSolid,
    });
  }
  const parts: Part[] = [{ material: "grass", mesh: green, paint: { ramp: leaves } }];
  if (!heads) return parts;
  const tops = emptyMesh();
  for (let i = 0; i < heads.count; i++) {
    const { at, heading, out } = onFoot(i, heads.count);
    const stalkM = heads.heightM * draw.between(0.72, 1);
    const leaning = 0.14 * out * stalkM;
    const top: Point = [
      at[0] + Math.cos(heading) * leaning,
      stalkM - heads.sizeM * 0.5,
      at[2] + Math.sin(heading) * leaning,
    ];
    addStalk(green, at, top, heads.heightM);
    addHead(tops, draw, top, heads, heading);
  }
  // The program brightens dark parts that it takes for leaves, which would make reed-mace glow.
  return [
    ...parts,
    { material: heads.shape === "mace" ? "kolben" : "leaves_bluete", mesh: tops, paint: { ramp: heads.colours } },
  ];
}

function addStalk(mesh: Mesh, from: Point, to: Point, heightM: number): void {
  const half = Math.max(0.004, 0.006 * heightM);
  // A stalk is one triangle. Its thin end is the foot, which is hidden among leaves.
  const turn = (9 * (from[0] + from[2])) / half;
  const [x, z] = [half * Math.cos(turn), half * Math.sin(turn)];
  const corners: Point[] = [from, plus(to, [x, 0, z]), plus(to, [-x, 0, -z])];
  mesh.indices.push(...corners.map((corner) => addVertex(mesh, corner, [0, 1, 0], 0.45)));
}

function addHead(mesh: Mesh, draw: Chance, at: Point, { shape, sizeM }: Heads, heading: number): void {
  const size = sizeM * draw.between(0.8, 1.15);
  if (shape === "mace") {
    const shade = draw();
    for (const corners of coarseBall(shade * 9)) {
      mesh.indices.push(
        ...corners.map(([x, y, z]) => {
          const place = plus(at, [x * size * 0.085, y * size * 0.5, z * size * 0.085]);
          return addVertex(mesh, place, unit([x, y + 0.6, z]), shade * 0.6 + 0.3 * (y > 0 ? 1 : 0));
        }),
      );
    }
  }
  if (shape === "ear")
    addFlorets(mesh, draw, at, { count: 8, lengthM: size, halfM: size * 0.09, floretM: size * 0.32 });
  if (shape === "spike")
    addFlorets(mesh, draw, plus(at, [0, -size * 0.25, 0]), {
      count: 14,
      lengthM: size,
      halfM: size * 0.13,
      floretM: size * 0.21,
    });
  if (shape === "brush") addBrush(mesh, draw, at, size);
  if (shape === "poppy") addPoppy(mesh, draw, at, size, heading);
  if (shape === "daisy") {
    const facing = unit([0.75 * Math.cos(heading), 1, 0.75 * Math.sin(heading)]);
    addFlower(mesh, at, facing, { sizeM: size, petals: 5, heart: 0.32 });
  }
}

/** A thistle: a dome of fine threads out of a green cup. */
function addBrush(mesh: Mesh, draw: Chance, at: Point, size: number): void {
  const threads = 13;
  for (let i = 0; i < threads; i++) {
    const turn = i * goldenAngle + draw();
    const out = Math.sqrt((i + 0.5) / threads);
    const to = unit([Math.cos(turn) * out, 1.1 - 0.65 * out, Math.sin(turn) * out]);
    const tip = plus(at, times(to, size * 0.5 * draw.between(0.85, 1.1)));
    const aside: Point = [-Math.sin(turn) * size * 0.07, 0, Math.cos(turn) * size * 0.07];
    const light = draw.between(0.45, 1);
    mesh.indices.push(
      addVertex(mesh, at, to, 0.3),
      addVertex(mesh, plus(tip, times(aside, -1)), to, light),
      addVertex(mesh, plus(tip, aside), to, light),
    );
  }
  const rim = (side: number): Point => [
    Math.cos((side * Math.PI) / 2) * size * 0.24,
    0.06 * size,
    Math.sin((side * Math.PI) / 2) * size * 0.24,
  ];
  for (let side = 0; side < 4; side++) {
    mesh.indices.push(
      ...[[0, -0.4 * size, 0] as Point, rim(side), rim(side + 1)].map((corner) =>
        addVertex(mesh, plus(at, corner), unit([corner[0], 0.5 * size, corner[2]]), 0),
      ),
    );
  }
}

/** Four thin, creased petals that overlap in a bowl, open to one side, around a black heart. */
function addPoppy(mesh: Mesh, draw: Chance, at: Point, size: number, heading: number): void {
  const facing = unit([0.6 * Math.cos(heading), 1, 0.6 * Math.sin(heading)]);
  const right = unit(cross(facing, [0.13, 0.31, 0.94]));
  const up = cross(facing, right);
  const first = draw() * 6;
  const place = (turn: number, out: number, lift: number): Point =>
    plus(
      at,
      plus(
        times(facing, lift * size),
        plus(times(right, (Math.cos(turn) * out * size) / 2), times(up, (Math.sin(turn) * out * size) / 2)),
      ),
    );
  for (let petal = 0; petal < 4; petal++) {
    const turn = first + (petal * Math.PI) / 2;
    const [reach, lift] = [draw.between(0.85, 1.15), petal % 2 ? 0.3 : 0.18];
    const normal = unit(plus(facing, times(plus(times(right, Math.cos(turn)), times(up, Math.sin(turn))), -0.35)));
    const corner = (aside: number, out: number, height: number, shade: number) =>
      addVertex(mesh, place(turn + aside, out, height), normal, shade);
    const light = draw.between(0.55, 0.8);
    const crease = () => corner(0, 0.98 * reach, lift - 0.05, light + 0.2);
    mesh.indices.push(corner(0, 0.05, 0, 0.15), corner(-0.85, 0.9 * reach, lift + 0.05, light), crease());
    mesh.indices.push(corner(0, 0.05, 0, 0.15), crease(), corner(0.85, 0.9 * reach, lift + 0.05, light - 0.12));
  }
  mesh.indices.push(...[0, 2.1, 4.2].map((turn) => addVertex(mesh, place(turn, 0.24, 0.09), facing, 0)));
}
