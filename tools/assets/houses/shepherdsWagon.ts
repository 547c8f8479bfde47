import { lerp } from "../../../src/core/easing";
import { boarding } from "../kit/building/boards";
import { common, metal, paint, timber, walls } from "../kit/building/colours";
import { doorIn, windowIn } from "../kit/building/openings";
import { Structure } from "../kit/building/structure";
import { pole } from "../kit/building/turned";
import { type Opening, wallFrames } from "../kit/building/walls";
import { chance } from "../kit/chance";
import { placed } from "../kit/mesh";
import type { Part } from "../kit/model";
import type { Point } from "../kit/vectors";
import { spokedWheel } from "../vehicles/wheels";
import { roomOf } from "./barns";
import { flatWindow } from "./facade";

type Material = "bretter" | "leisten" | "dach_blech" | "pferch" | "laden_holz" | "fenster_rahmen" | "fenster_glas";

/** A hut on wheels below a round roof, with a pen of hurdles behind it. */
export function shepherdsWagon(name: string, isLow: boolean): Part[] {
  const structure = new Structure<Material>(
    {
      bretter: paint.green,
      leisten: walls.cream,
      dach_blech: metal.zinc,
      pferch: timber.grey,
      laden_holz: paint.brown,
      fenster_rahmen: common.fenster_rahmen,
      fenster_glas: common.fenster_glas,
    },
    chance(name),
  );
  const [wide, deep, high] = roomOf(name);
  const [width, length, floor, wallTop] = [wide - 0.36, 2.7, 0.78, 2.38];
  const front = deep / 2 - 0.5;
  const rise = high - 0.34 - wallTop;
  const archAt = (x: number) => rise * Math.sqrt(Math.max(0, 1 - (x / (width / 2 + 0.14)) ** 2));
  structure.within(placed({ at: [0, 0, front - length / 2] }), () => {
    structure.box("laden_holz", [width + 0.04, 0.14, length + 0.04], [0, floor - 0.14, 0], { shade: 0.4 });
    for (const [side, frame] of Object.entries(wallFrames(width, length, floor))) {
      const isEnd = side === "front" || side === "back";
      const opening: Opening =
        side === "front"
          ? { x: 0, y: 0, width: 0.74, height: 1.72 }
          : { x: 0, y: 0.62, width: isEnd ? 0.5 : 0.62, height: 0.6 };
      structure.within(frame, () => {
        const wallM = isEnd ? width : length;
        const boards = isLow ? 4 : Math.round(wallM / 0.2 / 2) * 2;
        const board = wallM / boards;
        const snapped: Opening = { ...opening, width: Math.max(2, Math.round(opening.width / board / 2) * 2) * board };
        const openings = isLow ? [] : [snapped];
        if (isEnd) endWall(structure, { boards, width, height: wallTop - floor, archAt, openings });
        else
          boarding(
            structure,
            "bretter",
            { width: wallM, height: wallTop - floor, openings, isBelowEaves: !isLow },
            board,
            0,
          );
        if (isLow)
          flatWindow(
            structure,
            opening,
            side === "front"
              ? { pane: "laden_holz", frame: "leisten" }
              : { pane: "fenster_glas", frame: "fenster_rahmen", shutters: isEnd ? undefined : "laden_holz" },
          );
        else if (side === "front")
          doorIn(structure, snapped, { wall: "bretter", leaf: "laden_holz", frame: "leisten", glass: "fenster_glas" });
        else
          windowIn(structure, snapped, {
            wall: "bretter",
            frame: "fenster_rahmen",
            glass: "fenster_glas",
            shutters: isEnd ? undefined : { material: "laden_holz" },
          });
      });
    }
    roundRoof(structure, { half: width / 2 + 0.14, halfLength: length / 2 + 0.22, wallTop, archAt, isLow });
    // The stove has a pipe with a hat.
    pole(
      structure,
      "laden_holz",
      [-0.5, wallTop + archAt(0.5) - 0.1, -0.7],
      [-0.5, high - 0.05, -0.7],
      0.06,
      0.06,
      isLow ? 3 : 6,
      0.2,
    );
    pole(structure, "laden_holz", [-0.5, high - 0.1, -0.7], [-0.5, high, -0.7], 0.12, 0.02, isLow ? 3 : 6, 0.3);
    for (const z of [-0.85, 0.85]) {
      structure.box("laden_holz", [width - 0.1, 0.1, 0.1], [0, 0.38, z], { shade: 0.24 });
      for (const side of [-1, 1])
        spokedWheel(structure, [side * (width / 2 + 0.08), 0.43, z], {
          wood: "leisten",
          iron: "laden_holz",
          radius: 0.43,
          width: 0.08,
          side,
          isLow,
          sides: 12,
          spokes: 8,
        });
    }
    for (let i = 0; i < 3; i++)
      structure.box("pferch", [0.8, 0.05, 0.2], [0, floor - 0.24 * (i + 1), length / 2 + 0.1 + 0.13 * i], {
        shade: 0.6,
      });
    for (const x of isLow ? [] : [-0.38, 0.38])
      structure.box("pferch", [0.05, 0.85, 0.06], [x, 0, length / 2 + 0.42], { turned: [-0.48, 0, 0], shade: 0.44 });
  });
  const behind = front - length;
  hurdles(
    structure,
    [
      [wide / 2 - 0.06, behind + 0.1],
      [wide / 2 - 0.06, 0.06 - deep / 2],
      [0.06 - wide / 2, 0.06 - deep / 2],
      [0.06 - wide / 2, behind + 0.1],
    ],
    isLow,
  );
  return structure.parts();
}

interface EndWall {
  boards: number;
  width: number;
  height: number;
  archAt: (x: number) => number;
  openings: readonly Opening[];
}

/** Upright boards up to the round of the roof. */
function endWall(structure: Structure<Material>, { boards, width, height, archAt, openings }: EndWall): void {
  for (let i = 0; i < boards; i++) {
    const [from, to] = [i, i + 1].map((edge) => lerp(-width / 2, width / 2, edge / boards));
    const hole = openings.find(({ x, width: wide }) => from + to > 2 * x - wide && from + to < 2 * x + wide);
    const shade = 0.5 + structure.chance.between(-0.12, 0.12);
    const top = [height + archAt(to), height + archAt(from)];
    if (hole && hole.y > 0)
      structure.face(
        "bretter",
        [
          [from, 0, 0],
          [to, 0, 0],
          [to, hole.y, 0],
          [from, hole.y, 0],
        ],
        shade,
      );
    const low = hole ? hole.y + hole.height : 0;
    structure.face(
      "bretter",
      [
        [from, low, 0],
        [to, low, 0],
        [to, top[0], 0],
        [from, top[1], 0],
      ],
      shade,
    );
  }
}

interface RoundRoof {
  half: number;
  halfLength: number;
  wallTop: number;
  archAt: (x: number) => number;
  isLow: boolean;
}

function roundRoof(structure: Structure<Material>, { half, halfLength, wallTop, archAt, isLow }: RoundRoof): void {
  const [around, sheets] = [isLow ? 5 : 10, isLow ? 1 : 4];
  const at = (i: number, z: number, up: number): Point => {
    const x = -half * Math.cos((i / around) * Math.PI);
    return [x, wallTop + archAt(x) + up, z];
  };
  for (let i = 0; i < around; i++) {
    for (let sheet = 0; sheet < sheets; sheet++) {
      const [back, front] = [sheet, sheet + 1].map((edge) => lerp(-halfLength, halfLength, edge / sheets));
      structure.face(
        "dach_blech",
        [at(i, front, 0.05), at(i + 1, front, 0.05), at(i + 1, back, 0.05), at(i, back, 0.05)],
        0.5 + structure.chance.between(-0.07, 0.07),
      );
    }
    for (const end of [1, -1]) {
      const rim = [
        at(i, end * halfLength, -0.02),
        at(i + 1, end * halfLength, -0.02),
        at(i + 1, end * halfLength, 0.05),
        at(i, end * halfLength, 0.05),
      ];
      structure.face("leisten", end > 0 ? rim : rim.reverse(), 0.5);
    }
    structure.face(
      "leisten",
      [
        at(i, -halfLength, -0.02),
        at(i + 1, -halfLength, -0.02),
        at(i + 1, halfLength, -0.02),
        at(i, halfLength, -0.02),
      ],
      0.25,
    );
  }
}

/** Builds light fences from corner to corner, such as a shepherd carries to the next meadow. */
function hurdles(
  structure: Structure<Material>,
  corners: readonly (readonly [x: number, z: number])[],
  isLow: boolean,
): void {
  for (let i = 1; i < corners.length; i++) {
    const [[fromX, fromZ], [toX, toZ]] = [corners[i - 1], corners[i]];
    const length = Math.hypot(toX - fromX, toZ - fromZ);
    structure.within(
      placed({
        at: [(fromX + toX) / 2, 0, (fromZ + toZ) / 2],
        turned: [0, Math.atan2(-(toZ - fromZ), toX - fromX), 0],
      }),
      () => {
        for (const y of isLow ? [0.3, 0.85] : [0.18, 0.42, 0.66, 0.9])
          structure.box("pferch", [length, 0.075, 0.03], [0, y, 0], {
            turned: [0, 0, structure.chance.between(-0.012, 0.012)],
            shade: structure.chance.between(0.42, 0.66),
            without: "-x+x",
          });
        const posts = Math.max(1, Math.round(length / 1.1));
        for (let post = 0; post <= posts; post++)
          structure.box("pferch", [0.07, 1.06, 0.07], [lerp(-length / 2, length / 2, post / posts), 0, 0.03], {
            shade: 0.46,
            without: "-y",
          });
        if (!isLow)
          structure.box("pferch", [0.06, length * 0.72, 0.025], [length * 0.33, 0.12, 0.05], {
            turned: [0, 0, 1.1],
            shade: 0.55,
            without: "-z",
          });
      },
    );
  }
}
