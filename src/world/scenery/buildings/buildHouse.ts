import type { Point } from "../../mesh/polygons";
import type { VillageHouse } from "../../records";
import { addSpire } from "./belfry";
import type { BuildingKit } from "./buildingKit";
import { type Frame, inFrame } from "./facets";
import { addAdobe } from "./houseAdobe";
import { addBalcony } from "./houseBalcony";
import { houseColours as colours } from "./houseColours";
import { addCanopy, addDoor, addPorch, builtDoorM, porchDeepM, porchInsetM } from "./houseDoor";
import type { HouseParts } from "./houseParts";
import type { HousePlan } from "./housePlan";
import { addChimney, addDormer, addRoof, addSnow } from "./houseRoof";
import { addStonework, addTimber } from "./houseTimber";
import { addDripLine, addDrips, addWalls } from "./houseWalls";
import { addWindow, type WindowLook } from "./houseWindows";
import { addWing } from "./houseWing";

const quarter = Math.PI / 2;
const geraniums = 0xc8322c;

/**
 * Builds a house in its own frame, whose front looks along +z. `dropM`: metres from its floor down to the lowest ground
 * at its walls. `roadYaw`: direction from the house to the road.
 */
export function buildHouse(
  parts: HouseParts,
  plan: HousePlan,
  frame: Frame,
  dropM: number,
  groundBelow: (place: Frame) => number,
  roadYaw: number,
  { isPlain, hasFlatFrames }: Partial<Pick<BuildingKit, "isPlain" | "hasFlatFrames">> = {},
): void {
  const {
    house,
    dress,
    isAdobe,
    isSchool,
    coat,
    shape,
    roofM,
    roof,
    wing,
    openings,
    look,
    hasChimney,
    hasBalcony,
    chance,
  } = plan;
  const { w, d, h, kind } = house;
  const plinthM = dropM + 0.85;
  parts.walls.box(inFrame(frame, 0, 0.25 - plinthM / 2, 0), w + 0.2, plinthM, d + 0.2, colours.plinth, ["-y"], {
    surface: "stones",
  });
  addDripLine(parts.walls, frame, house, groundBelow, dress.snow);
  if (isAdobe) addAdobe(parts, frame, house, coat, hasChimney);
  else {
    addWalls(parts.walls, frame, house, shape, coat);
    if (kind === "house") addTimber(parts.trim, frame, plan);
    if (!hasFlatFrames) addStonework(parts.walls, frame, plan);
    addRoof(parts, frame, house, shape, roof);
    if (hasChimney) addChimney(parts, frame, house, roofM);
  }
  if (wing) addWing(parts, frame, plan, wing, plinthM);
  if (dress.snow) addSnow(parts.trim, frame, house, roofM, dress.snow);

  const isBehind = (wall: number) => Math.cos(frame.yaw + wall * quarter - roadYaw) < -0.6;
  let windows = 0;
  const window = (at: Frame, width: number, height: number, own: Partial<WindowLook> = {}) => {
    const draw = chance(300 + windows++);
    addWindow(
      parts,
      at,
      width,
      height,
      { ...look, hasFlatFrame: hasFlatFrames, isPainted: isPlain, ...own },
      draw < 1 / 3,
      Math.floor(1e6 * draw),
    );
  };
  if (kind === "barn") addBarnFronts(parts, frame, house, roofM, window);
  else {
    for (const { wall, floor, x, y, width, height, outM, isDoor, isOnBalcony, isLoft } of openings) {
      if (isDoor || (isLoft && hasFlatFrames)) continue;
      const side = inFrame(frame, 0, 0, 0, wall * quarter);
      window(inFrame(side, x, y, outM + 0.01), width, height, {
        isFlat: isBehind(wall) && !isOnBalcony,
        ...((isOnBalcony || isLoft) && { flowers: undefined, shutter: undefined }),
      });
      if (floor > 0 && !isOnBalcony && !isBehind(wall) && !hasFlatFrames)
        addDrips(parts.walls, side, [x, y - height / 2 - 0.1, outM + 0.008], width, coat);
    }
    if (!isAdobe)
      for (const turn of isSchool ? [Math.PI] : [0, Math.PI])
        window(inFrame(inFrame(frame, 0, 0, 0, turn), 0, h + 0.35 * roofM, d / 2 + 0.01), 0.7, 0.8, {
          isFlat: isBehind(turn / quarter),
        });
    addEntrance(parts, frame, plan, plinthM, groundBelow);
    if (hasBalcony)
      addBalcony(parts.trim, inFrame(frame, 0, 0, d / 2), w, {
        colour: dress.balcony!,
        flowers: dress.snow ? undefined : geraniums,
        snow: dress.snow,
        isPlain,
      });
  }
  if (plan.hasDormers) {
    for (const side of [-1, 1])
      window(
        addDormer(parts, inFrame(frame, 0, 0, -0.15 * d, side * quarter), house, roofM, coat.above.colour, roof),
        0.75,
        0.85,
      );
  }
  if (kind === "church") addTower(parts, frame, house, coat.above.colour);
}

type AddWindow = (at: Frame, width: number, height: number) => void;

function addEntrance(
  parts: HouseParts,
  frame: Frame,
  { house: { w, d, kind }, roof, door: colour, hasPorch, hasBalcony, isSchool }: HousePlan,
  plinthM: number,
  groundBelow: (place: Frame) => number,
): void {
  const door = inFrame(frame, builtDoorM, 0, d / 2 + 0.02);
  addDoor(parts, door, colour);
  const canopy = hasPorch
    ? { aside: -builtDoorM, x: w / 2 - porchInsetM + 0.15, deep: porchDeepM }
    : { aside: 0, x: 0.95, deep: 0.95 };
  if (kind === "house" && !hasBalcony && !isSchool)
    addCanopy(parts, inFrame(door, canopy.aside, 0, 0), canopy.x, canopy.deep, roof);
  if (hasPorch) addPorch(parts, inFrame(frame, 0, 0, d / 2), w / 2 - porchInsetM, plinthM);
  const outM = hasPorch ? porchDeepM - 0.2 : 0;
  // As many steps as it takes from the ground up to the door, 9 at most.
  const dropM = -groundBelow(inFrame(door, 0, 0, outM + 0.6));
  const steps = Math.min(9, Math.max(1, Math.ceil((dropM + 0.1) / 0.17)));
  for (let k = 0; k < steps; k++)
    parts.walls.box(inFrame(door, 0, 0.22 - 0.17 * k - 0.4, outM + 0.25 + 0.28 * k), 1.4, 0.95, 0.6, colours.plinth, [
      "-z",
      "-y",
    ]);
}

function addBarnFronts(
  parts: HouseParts,
  frame: Frame,
  { w, d, h }: VillageHouse,
  roofM: number,
  window: AddWindow,
): void {
  const { trim } = parts;
  const front = inFrame(frame, 0, 0, d / 2);
  trim.box(inFrame(front, 0, 1.95, 0), 3.6, 3.7, 0.1, colours.barnTrim, ["-z"]);
  for (const side of [-1, 1]) {
    const leaf = inFrame(front, side * 0.78, 1.8, 0.03);
    trim.box(leaf, 1.5, 3.3, 0.12, colours.barnDoor, ["-z"]);
    for (const way of [-1, 1]) {
      const [dx, dy, half] = [way * 0.68, 1.55, 0.06];
      trim.add(
        inFrame(leaf, 0, 0, 0.075),
        [
          [-dx - half, -dy, 0],
          [-dx + half, -dy, 0],
          [dx + half, dy, 0],
          [dx - half, dy, 0],
        ],
        colours.barnTrim,
      );
    }
  }
  const loft = inFrame(front, 0, h + 0.2 + 0.3 * roofM, 0);
  trim.box(loft, 1.5, 1.4, 0.1, colours.barnTrim, ["-z"]);
  trim.box(inFrame(loft, 0, 0, 0.02), 1.2, 1.1, 0.12, colours.barnDoor, ["-z"]);
  for (const x of [-1, 1])
    for (const z of [-1, 1])
      trim.box(inFrame(frame, x * (w / 2 - 0.1), h / 2 + 0.2, z * (d / 2 - 0.1)), 0.26, h, 0.26, colours.barnTrim, [
        "-y",
        "+y",
      ]);
  const columns = Math.max(1, Math.floor(d / 3.2));
  for (let column = 0; column < columns; column++) {
    const z = -d / 2 + (d / columns) * (column + 0.5);
    for (const side of [-1, 1]) window(inFrame(frame, side * (w / 2 + 0.01), 0.62 * h, z, side * quarter), 0.8, 0.6);
  }
}

function addTower({ walls, roofs, trim, panes }: HouseParts, frame: Frame, { d, h }: VillageHouse, wall: number): void {
  const topM = h + 12;
  const tower = inFrame(frame, 0, 0, -d / 2 - 1.4);
  walls.box(inFrame(tower, 0, topM / 2 - 0.6, 0), 3.6, topM + 1.2, 3.6, wall, ["-y", "+y"]);
  addSpire(roofs, inFrame(tower, 0, topM, 0), 2.81, 7.5);
  trim.box(inFrame(tower, 0, topM + 8.5, 0), 0.1, 1.6, 0.1, colours.spireRod);
  for (let side = 0; side < 4; side++) {
    const louvre = inFrame(inFrame(tower, 0, topM - 2.2, 0, side * quarter), 0, 0, 1.82);
    panes.add(
      louvre,
      [
        [-0.4, -0.9, 0],
        [0.4, -0.9, 0],
        [0.4, 0.9, 0],
        [-0.4, 0.9, 0],
      ],
      colours.room,
      0.8,
      { isMirror: true },
    );
    trim.add(
      inFrame(louvre, 0, -3.1, 0),
      Array.from({ length: 16 }, (_, i): Point => [
        0.7 * Math.cos((i * Math.PI) / 8),
        0.7 * Math.sin((i * Math.PI) / 8),
        0,
      ]),
      colours.clock,
    );
  }
}
