import { stoneCellSpec } from "../../../scenery/stone/stoneCells";
import type { GroundPoint } from "../../../scenery/stone/stoneMeshBuilder";
import { apse } from "./apse";
import { type ChurchContext, type Ends, sides } from "./churchContext";
import { aisleRoof, churchCross, gableRoof } from "./churchRoofs";
import { octagonTower } from "./octagonTower";
import { squareTower } from "./squareTower";
import { boxWalls, cornice, type WallCell, wallPanel } from "./walls";

/** Height at which walls begin: below the floor, as the ground is uneven. */
const foot = -0.5;
const apseSides = 7;
const [ahead, left, right] = [0, -Math.PI / 2, Math.PI / 2];

/** Low walls beside the nave, with windows up to the top. */
function aisles(
  context: ChurchContext,
  [x0, x1]: Ends,
  z: number,
  top: number,
  navez: number,
  naveTop: number,
  across: number,
  insideX: number,
): void {
  for (const s of sides) {
    wallPanel(
      context.b,
      [x0, z * s],
      [x1, z * s],
      foot,
      top,
      [insideX, 0],
      context.wall,
      ["ROMWIN", across, top + 0.3],
      -0.3,
    );
    aisleRoof(context, [x0, x1], [z * s, top], [navez * s, naveTop]);
  }
}

export function grossStMartinBody(context: ChurchContext): void {
  const { b, wall } = context;
  boxWalls(context, -40, -9, -7, 7, foot, 22, ["ROMWIN", 7.75, 9], ["+x"]);
  gableRoof(context, -40, -9, -7, 7, 22, 9, true);
  cornice(context, -40, -9, -7, 7, 22);
  aisles(context, [-36, -9], 12, 10, 7, 13.5, 6.75, -20);
  for (const s of sides) wallPanel(b, [-36, 12 * s], [-36, 7 * s], foot, 10, [-20, 0], wall, ["ROMBAND", 5, 10.3]);
  // The west front has the door.
  b.walls(
    [
      [-40.2, -2.4],
      [-40.2, 2.4],
    ],
    0,
    6,
    wall,
    stoneCellSpec("ROMWIN", 4.8, 5.6, [-40, -2.8, -2.4]),
    [0, 0],
  );

  boxWalls(context, -9, 9, -9, 9, foot, 24, ["ROMBAND", 9, 24.5]);
  const choirs: readonly (readonly [GroundPoint, number])[] = [
    [[9, 0], ahead],
    [[0, -9], left],
    [[0, 9], right],
  ];
  for (const [at, dirRad] of choirs) apse(context, at, dirRad, 8, 19, 6, apseSides);
  squareTower(
    context,
    [0, 0],
    9,
    [
      [24, 36, "ROMBAND"],
      [36, 50, "ROMTOWER"],
    ],
    { kind: "giebel", gableRise: 6.5, top: 75 },
  );
  churchCross(context, [0, 75, 0], 2.4);
  for (const x of [-9, 9]) for (const z of [-9, 9]) octagonTower(context, [x, z], 2.7, 17, 52, 63, "ROMTOWER");
}

export function stApostelnBody(context: ChurchContext): void {
  squareTower(
    context,
    [-45.5, 0],
    6.5,
    [
      [foot, 26, "ROMBAND"],
      [26, 40, "ROMWIN"],
      [40, 54, "ROMTOWER"],
    ],
    { kind: "raute", gableRise: 6, top: 67 },
  );
  churchCross(context, [-45.5, 67, 0], 2);
  crossArm(context, [-39, -31], 18, 22, 8, ["ROMWIN", 6, 11]);
  nave(context, [-31, 0], 24, ["ROMWIN", 7.75, 10.5]);
  aisles(context, [-31, 0], 13, 11, 7.5, 14.5, 7.75, -15);

  boxWalls(context, 0, 15, -7.5, 7.5, foot, 26, ["ROMBAND", 7.5, 26.5]);
  gableRoof(context, 0, 15, -7.5, 7.5, 26, 6, true, false);
  const choirs: readonly (readonly [GroundPoint, number])[] = [
    [[15, 0], ahead],
    [[7.5, -7.5], left],
    [[7.5, 7.5], right],
  ];
  for (const [at, dirRad] of choirs) apse(context, at, dirRad, 7.5, 20, 5.5, apseSides);
  octagonTower(context, [7.5, 0], 7.6, 26, 40, 47, "ROMWIN", true);
  octagonTower(context, [7.5, 0], 2.2, 46, 51, 55, "ROMTOWER");
  churchCross(context, [7.5, 55, 0], 1.8);
  for (const s of sides) {
    octagonTower(context, [15.5, 8.2 * s], 2.7, foot, 42, 53, "ROMTOWER");
    churchCross(context, [15.5, 53, 8.2 * s], 1.4);
  }
}

export function stKunibertBody(context: ChurchContext): void {
  squareTower(
    context,
    [-44, 0],
    6,
    [
      [foot, 24, "ROMBAND"],
      [24, 38, "ROMWIN"],
      [38, 52, "ROMTOWER"],
    ],
    { kind: "raute", gableRise: 6, top: 64 },
  );
  churchCross(context, [-44, 64, 0], 2);
  crossArm(context, [-38, -28], 16, 21, 8, ["ROMWIN", 5.33, 10.5]);
  nave(context, [-28, 4], 22, ["ROMWIN", 8, 9.5]);
  aisles(context, [-28, 4], 12.5, 10, 7.5, 13.5, 8, -12);

  crossArm(context, [4, 14], 14, 20, 8, ["ROMWIN", 4.67, 10]);
  boxWalls(context, 14, 26, -6.5, 6.5, foot, 20, ["ROMWIN", 6, 10], ["-x", "+x"]);
  gableRoof(context, 14, 26, -6.5, 6.5, 20, 6.5, true, false);
  apse(context, [26, 0], ahead, 6.5, 20, 5, apseSides);
  for (const s of sides) {
    squareTower(
      context,
      [20, 9.2 * s],
      2.6,
      [
        [foot, 20, "ROMBAND"],
        [20, 30, "ROMBAND"],
        [30, 38, "ROMTOWER"],
      ],
      { kind: "raute", gableRise: 3.2, top: 46 },
      1,
    );
  }
}

/** The nave between the towers, open at both ends. */
function nave(context: ChurchContext, [x0, x1]: Ends, top: number, windows: WallCell): void {
  boxWalls(context, x0, x1, -7.5, 7.5, foot, top, windows, ["-x", "+x"]);
  gableRoof(context, x0, x1, -7.5, 7.5, top, 9, true, false);
  cornice(context, x0, x1, -7.5, 7.5, top);
}

/** A transept that reaches `z` metres to both sides. */
function crossArm(
  context: ChurchContext,
  [x0, x1]: Ends,
  z: number,
  top: number,
  rise: number,
  windows: WallCell,
): void {
  boxWalls(context, x0, x1, -z, z, foot, top, windows);
  gableRoof(context, x0, x1, -z, z, top, rise, false);
  cornice(context, x0, x1, -z, z, top);
}
