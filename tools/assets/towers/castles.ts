import { archedDoor } from "../kit/building/arches";
import { metal, roofs, stone, timber } from "../kit/building/colours";
import { onRound, roundWall } from "../kit/building/round";
import { Structure } from "../kit/building/structure";
import { pole } from "../kit/building/turned";
import { chance } from "../kit/chance";
import { placed } from "../kit/mesh";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import type { Point } from "../kit/vectors";
import { crown, roundTower, slit, squareTower } from "./battlements";

const dark: Ramp = [0x0c0d0e, 0x24221f, 0x3d3a35];
const fieldStones: Ramp = [0x47433a, 0x8c8473, 0xbdb39c];

/** An old watchtower: rough courses, slits, battlements on corbels, and ivy on the side where it is damp. */
export function watchtower(name: string): Part[] {
  const structure = new Structure<"stein_mauer" | "tuer" | "schatten" | "dach_schiefer" | "efeu" | "metall_fahne">({
    stein_mauer: fieldStones, tuer: timber.brown, schatten: dark, dach_schiefer: roofs.slate, efeu: [0x1c2c16, 0x3c5a2a, 0x6a8a44], metall_fahne: metal.iron,
  }, chance(name));
  const { chance: draw } = structure;
  const [foot, top, wallTop] = [3.45, 2.75, 10.9];
  roundTower(structure, "stein_mauer", { radii: [foot, top], from: 0, to: wallTop, rowM: 0.45, blocks: 19 });
  const radiusAt = (y: number) => top + (foot - top) * (1 - y / wallTop) ** 2.2;
  crown(structure, "stein_mauer", { radius: top, out: 0.85, y: wallTop, height: 0.95, merlons: 10, merlonM: 0.7 });
  // Whoever keeps watch has a roof.
  roundWall(structure, "stein_mauer", { rings: [[1.95, wallTop + 0.1], [1.95, wallTop + 1.75]], sides: 12, spread: 0.1 });
  for (const turn of [0, 1.57, 3.14, 4.71]) structure.within(onRound(turn + 0.26, 1.9, wallTop + 0.85), () => { structure.box("schatten", [0.5, 0.7, 0.06], [0, 0, 0], { shade: 0.2, without: "-z" }); });
  roundWall(structure, "dach_schiefer", { rings: [[1.9, 0], [2.4, -0.06], [1.95, 0.42], [1.45, 0.95], [0.95, 1.48], [0.45, 1.98], [0.001, 2.35]], sides: 14, shade: (row) => row === 0 ? 0 : 0.42 + 0.03 * row, spread: 0.09, at: [0, wallTop + 1.72, 0] });
  const peak = wallTop + 4;
  pole(structure, "metall_fahne", [0, peak - 0.2, 0], [0, 15.4, 0], 0.035, 0.02, 5);
  const vane: Point[] = [[0.03, 15.04, 0], [0.62, 15.1, 0.04], [0.5, 15.2, 0.03], [0.62, 15.32, 0.04], [0.03, 15.34, 0]];
  structure.face("metall_fahne", vane, 0.6);
  structure.face("metall_fahne", vane.reverse(), 0.5);
  structure.within(onRound(0, radiusAt(0.45) + 0.03, 0.45, 0.115), () => {
    archedDoor(structure, { stone: "stein_mauer", leaf: "tuer", width: 1.15, height: 2.2, stoneM: 0.34, out: 0.2 });
    for (let i = 0; i < 3; i++) structure.box("stein_mauer", [1.9 + 0.2 * i, 0.17, 0.3], [0, -0.16 - 0.16 * i, 0.15 + 0.2 * i], { shade: draw.between(0.5, 0.66), without: "-z-y" });
  });
  for (const [turn, y] of [[0.1, 5], [0.9, 3.2], [1.6, 6.6], [2.6, 4.4], [3.6, 7.6], [4.5, 3.6], [5.5, 7.2], [-0.05, 8.4]]) {
    structure.within(onRound(turn, radiusAt(y + 0.5) - 0.03, y), () => { slit(structure, "stein_mauer", "schatten"); });
  }
  // Ivy climbs in a few strands and spreads from them.
  for (const [turn, height] of [[4.9, 6.2], [5.25, 7.8], [5.55, 4.6], [4.6, 3.4], [2, 3]] as const) {
    for (let i = 0; i < 15 * height; i++) {
      const y = height * draw() ** 1.5;
      const wander = turn + 0.09 * Math.sin(2.1 * y + turn * 7) + draw.between(-0.2, 0.2) * (1.15 - y / height);
      const size = draw.between(0.13, 0.27);
      structure.within(onRound(wander, radiusAt(y) + draw.between(0.03, 0.11), y, 0.3), () => {
        structure.face("efeu", [[0, -size, 0], [size * 0.75, 0.1 * size, 0.02], [0, size * 0.6, -0.02], [-size * 0.75, 0.1 * size, 0.02]], draw.between(0.25, 0.85));
      });
    }
  }
  return structure.parts();
}

/** A small castle: a keep and a hall behind walls with four round towers, and a gate to the road. */
export function castle(name: string): Part[] {
  const structure = new Structure<"stein_mauer" | "tuer" | "schatten" | "dach_ziegel" | "putz_palas" | "metall_fahne" | "fahne">({
    stein_mauer: [0x4d4638, 0x998c74, 0xc6b99c], tuer: timber.dark, schatten: dark, dach_ziegel: roofs.darkRed, putz_palas: stone.sand, metall_fahne: metal.iron, fahne: [0x5a1712, 0xb13a2c, 0xd8705f],
  }, chance(name));
  const { chance: draw } = structure;
  const [x, z] = [7.1, 6.1];
  // From the road nobody looks into the yard: its floor lies just below the battlements.
  squareTower(structure, "stein_mauer", { width: 2 * x, depth: 2 * z, from: 0, to: 3.9, rowM: 0.65, blockM: 1.35, merlons: [9, 8], merlonM: 0.7 });
  for (const [atX, atZ] of [[x, z], [-x, z], [x, -z], [-x, -z]]) {
    structure.within(placed({ at: [atX, 0, atZ] }), () => {
      roundTower(structure, "stein_mauer", { radii: [1.36, 1.2], from: 0, to: 5.7, rowM: 0.64, blocks: 8 });
      roundWall(structure, "dach_ziegel", { rings: [[1.1, 5.66], [1.4, 5.6], [0.95, 6.5], [0.5, 7.35], [0.001, 8.1]], sides: 10, shade: (row) => row === 0 ? 0 : 0.45 + 0.04 * row, spread: 0.1 });
      for (const turn of [Math.atan2(atX, atZ), Math.atan2(atX, atZ) + 0.9]) structure.within(onRound(turn, 1.2, 3.7), () => { structure.box("schatten", [0.16, 0.8, 0.05], [0, 0, 0], { shade: 0, without: "-z" }); });
    });
  }
  structure.within(placed({ at: [-2.3, 0, -2.2] }), () => {
    squareTower(structure, "stein_mauer", { width: 5, depth: 5, from: 2.6, to: 9.3, rowM: 0.61, blockM: 1.15, merlons: [4, 4], merlonM: 0.7 });
    pyramid(structure, 3.5, 8.7, 11.1);
    pole(structure, "metall_fahne", [0, 10.9, 0], [0, 12, 0], 0.035, 0.025, 5);
    const flag: Point[] = [[0.03, 11.45, 0], [0.95, 11.5, 0.12], [0.98, 11.92, 0.12], [0.03, 11.97, 0]];
    structure.face("fahne", flag, 0.55);
    structure.face("fahne", flag.reverse(), 0.45);
    for (const turn of [0, Math.PI / 2, Math.PI, -Math.PI / 2]) structure.within(placed({ at: [Math.sin(turn) * 2.5, 0, Math.cos(turn) * 2.5], turned: [0, turn, 0] }), () => {
      for (const [across, y] of [[-1, 6.9], [1, 6.9], [0, 5]]) structure.within(placed({ at: [across, y, 0] }), () => { slit(structure, "stein_mauer", "schatten", 0.9); });
    });
  });
  hall(structure);
  structure.within(placed({ at: [1.2, 0, z] }), () => {
    squareTower(structure, "stein_mauer", { width: 4, depth: 2.2, from: 0, to: 5.3, rowM: 0.62, blockM: 1.1, merlons: [4, 2], merlonM: 0.65 });
    structure.within(placed({ at: [0, 0, 1.1] }), () => {
      archedDoor(structure, { stone: "stein_mauer", leaf: "tuer", width: 2, height: 2.9, stoneM: 0.4 });
      for (const side of [1, -1]) structure.within(placed({ at: [side * 1.1, 3.75, 0] }), () => { slit(structure, "stein_mauer", "schatten", 0.7); });
      structure.box("fahne", [0.7, 1.15, 0.04], [0, 3.6, 0.04], { shade: draw.between(0.5, 0.6), without: "-z" });
    });
  });
  return structure.parts();
}

function pyramid<Material extends string>(structure: Structure<Material | "dach_ziegel">, width: number, from: number, to: number): void {
  for (let side = 0; side < 4; side++) {
    structure.within(placed({ turned: [0, side * Math.PI / 2, 0] }), () => {
      const rows = 5;
      for (let row = 0; row < rows; row++) {
        const [low, high] = [row / rows, (row + 1) / rows];
        const at = (across: number, up: number): Point => [across * width / 2 * (1 - up), from + (to - from) * up, width / 2 * (1 - up)];
        const shade = 0.5 + structure.chance.between(-0.08, 0.08);
        structure.face("dach_ziegel", [at(-1, low), at(0, low), at(0, high), at(-1, high)], shade);
        structure.face("dach_ziegel", [at(0, low), at(1, low), at(1, high), at(0, high)], shade + 0.06);
      }
    });
  }
}

/** Where the lord lives: plaster and tiles that look over the wall. */
function hall(structure: Structure<"stein_mauer" | "tuer" | "schatten" | "dach_ziegel" | "putz_palas" | "metall_fahne" | "fahne">): void {
  const { chance: draw } = structure;
  const [x, z, half, long, wallTop, ridge] = [4, -1.6, 1.9, 3.5, 5.5, 7.8];
  structure.within(placed({ at: [x, 0, z] }), () => {
    structure.box("putz_palas", [2 * half, wallTop - 2.6, 2 * long], [0, 2.6, 0], { shade: 0.56, without: "-y+y" });
    for (const way of [1, -1]) {
      const gable: Point[] = [[-half, wallTop, way * long], [half, wallTop, way * long], [0, ridge - 0.1, way * long]];
      structure.face("putz_palas", way > 0 ? gable : gable.reverse(), 0.52);
      structure.box("schatten", [0.5, 0.8, 0.05], [0, wallTop, way * (long + 0.01)], { shade: 0.4 });
      for (let row = 0; row < 6; row++) for (let part = 0; part < 5; part++) {
        const at = (down: number, along: number): Point => [way * (half + 0.3) * down, ridge - (ridge - wallTop + 0.35) * down, (along * 2 - 1) * (long + 0.25)];
        const [top, low, from, to] = [row / 6, (row + 1) / 6, part / 5, (part + 1) / 5];
        const quad = [at(low, to), at(low, from), at(top, from), at(top, to)];
        structure.face("dach_ziegel", way > 0 ? quad : quad.reverse(), 0.5 + draw.between(-0.1, 0.1));
      }
      for (const along of [-2.2, 0, 2.2]) structure.box("schatten", [0.05, 0.8, 0.55], [way * (half + 0.01), 4.3, along], { shade: 0.5 });
    }
    structure.box("stein_mauer", [0.6, 1.3, 0.6], [0.7, ridge - 1, 1.6], { shade: 0.45, without: "-y" });
  });
}
