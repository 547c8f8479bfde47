import type { Point } from "../../mesh/polygons";
import { ringCorners } from "../../mesh/solids";
import type { VillageHouse } from "../../records";
import { hash3 } from "../../space/random";
import { Facets, type Frame, inFrame } from "./facets";
import { houseColours as colours } from "./houseColours";
import type { HouseDress } from "./houseDress";
import type { HouseStand } from "./houseStand";
import { addTimber } from "./houseTimber";

/** What the houses of a section are made of, by material. */
export class HouseParts {
  readonly walls = new Facets(3);
  readonly roofs = new Facets(2);
  readonly trim = new Facets(0);
  readonly panes = new Facets(0);
  /** Behind these, somebody has the light on at night. */
  readonly litPanes = new Facets(0);
}

const overhangM = 0.5;
const eaveDropM = 0.25;
const roofThickM = 0.18;
const snowM = 0.22;
const floorM = 2.6;
const firstFloorM = 2.85;
const doorX = -0.9;
/** Height of a roof for half its width. */
export const homePitch = 0.9;
const quarter = Math.PI / 2;
const plainDress: HouseDress = { shutters: [colours.shutter], doors: [colours.door] };

/** In the house's own frame, whose front looks along +z. */
export function addHouse(
  parts: HouseParts, house: VillageHouse, { y, lowest, yaw }: HouseStand, origin: Point, random: () => number, groundAt: (x: number, z: number) => number, dress = plainDress,
): void {
  const { x, z, w, d, h, roof, kind } = house;
  const isBarn = kind === "barn";
  const wall = isBarn && (Math.floor(0.37 * x + 0.53 * z) & 1) === 1 ? colours.barnRed : house.wall;
  const roofM = w / 2 * (isBarn ? 0.75 : homePitch);
  const frame: Frame = { x: x - origin[0], y: y - origin[1], z: z - origin[2], yaw };
  const plinthM = y - lowest + 0.85;
  parts.walls.box(inFrame(frame, 0, 0.25 - plinthM / 2, 0), w + 0.2, plinthM, d + 0.2, colours.plinth, ["-y"]);
  const oneOf = (list: readonly number[], salt: number) => list[Math.floor(hash3(Math.round(x), Math.round(z), salt) * list.length)];
  const { cladding } = dress;
  const isClad = kind === "house" && cladding !== undefined && hash3(Math.round(x), Math.round(z), 401) < cladding.share;
  const clad = isClad ? oneOf(cladding.colours, 402) : wall;
  // Of a low house, boards above the floor cover the gables only.
  const splitM = isClad && cladding.from === "ground" && cladding.to === "ridge" ? 0.2 : h > 4.9 ? firstFloorM : h + 0.2;
  const isBelow = isClad && cladding.to === "floor";
  addWalls(parts, frame, w, h, d, roofM, splitM, isBelow ? clad : wall, isBelow ? wall : clad);
  if (kind === "house") addTimber(parts.trim, frame, house, roofM, dress);
  addRoof(parts, frame, w, h, d, roofM, roof);
  if (dress.snow) addSnow(parts.trim, frame, w, h, d, roofM, dress.snow);

  let windows = 0;
  const hasShutters = kind === "house" && (wall & 1) === 1;
  const shutter = oneOf(dress.shutters, 403);
  const window = (at: Frame, width = 0.95, height = 1.15) => {
    const isLit = hash3(Math.round(x), Math.round(z), 300 + windows++) < 1 / 3;
    addWindow(parts, at, width, height, hasShutters ? shutter : undefined, isLit);
  };
  if (isBarn) addBarnFronts(parts, frame, house, roofM, window);
  else addHomeFronts(parts, frame, house, roofM, oneOf(dress.doors, 404), window, (door) => (groundAt(door.x + origin[0], door.z + origin[2]) - origin[1]) - frame.y);
  if (kind === "house" && random() < 0.85) {
    const chimney = inFrame(frame, 0.22 * w, h + 0.7 * roofM, 0.25 * d);
    parts.walls.box(chimney, 0.6, 1.8, 0.6, colours.chimney, ["-y"]);
    parts.trim.box(inFrame(chimney, 0, 0.95, 0), 0.72, 0.12, 0.72, colours.chimneyCap);
  }
  if (kind === "church") addTower(parts, frame, house, wall);
}

/** Side walls, and two fronts that reach up to the ridge, in one colour up to a height and in another from there. */
function addWalls({ walls }: HouseParts, frame: Frame, w: number, h: number, d: number, roofM: number, splitM: number, below: number, above: number): void {
  const [x, z, top] = [w / 2, d / 2, h + 0.2];
  for (const [bottomM, topM, colour] of [[0.2, splitM, below], [splitM, top, above]] as const) {
    if (topM - bottomM < 0.01) continue;
    walls.add(frame, [[x, bottomM, z], [x, bottomM, -z], [x, topM, -z], [x, topM, z]], colour);
    walls.add(frame, [[-x, bottomM, -z], [-x, bottomM, z], [-x, topM, z], [-x, topM, -z]], colour);
    for (const turn of [0, Math.PI]) walls.add(inFrame(frame, 0, 0, 0, turn), [[-x, bottomM, z], [x, bottomM, z], [x, topM, z], [-x, topM, z]], colour);
  }
  for (const turn of [0, Math.PI]) walls.add(inFrame(frame, 0, 0, 0, turn), [[-x, top, z], [x, top, z], [0, top + roofM, z]], above);
}

function addRoof({ roofs, trim }: HouseParts, frame: Frame, w: number, h: number, d: number, roofM: number, colour: number): void {
  const top = h + 0.2;
  const eave = w / 2 + overhangM;
  const [low, ridge, z] = [top - eaveDropM, top + roofM, d / 2 + overhangM];
  for (const turn of [0, Math.PI]) {
    const half = inFrame(frame, 0, 0, 0, turn);
    roofs.add(half, [[eave, low, z], [eave, low, -z], [0, ridge, -z], [0, ridge, z]], colour);
    roofs.add(half, [[eave, low - roofThickM, -z], [eave, low - roofThickM, z], [0, ridge - roofThickM, z], [0, ridge - roofThickM, -z]], colour, 0.55);
    trim.add(half, [[eave, low - roofThickM, z], [eave, low - roofThickM, -z], [eave, low, -z], [eave, low, z]], colour, 0.7);
    for (const end of [1, -1]) {
      const board: Point[] = [[eave, low - roofThickM, end * z], [eave, low, end * z], [0, ridge, end * z], [0, ridge - roofThickM, end * z]];
      trim.add(half, end > 0 ? board : board.reverse(), colour, 0.7);
    }
  }
}

/** A thick layer that ends shortly before the eaves. */
function addSnow(trim: Facets, frame: Frame, w: number, h: number, d: number, roofM: number, colour: number): void {
  const [eave, z] = [w / 2 + overhangM - 0.12, d / 2 + overhangM - 0.08];
  const [low, ridge] = [h + 0.2 - eaveDropM + 0.1, h + 0.2 + roofM];
  for (const turn of [0, Math.PI]) {
    const half = inFrame(frame, 0, 0, 0, turn);
    trim.add(half, [[eave, low + snowM, z], [eave, low + snowM, -z], [0, ridge + snowM, -z], [0, ridge + snowM, z]], colour);
    trim.add(half, [[eave, low - 0.1, z], [eave, low - 0.1, -z], [eave, low + snowM, -z], [eave, low + snowM, z]], colour, 0.85);
    for (const end of [1, -1]) {
      const edge: Point[] = [[eave, low - 0.05, end * z], [eave, low + snowM, end * z], [0, ridge + snowM, end * z], [0, ridge - 0.05, end * z]];
      trim.add(half, end > 0 ? edge : edge.reverse(), colour, 0.85);
    }
  }
}

/** On a wall that its frame's front looks away from. */
function addWindow({ trim, panes, litPanes }: HouseParts, at: Frame, width: number, height: number, shutter: number | undefined, isLit: boolean): void {
  trim.box(at, width + 0.22, height + 0.22, 0.08, colours.frame, ["-z"]);
  (isLit ? litPanes : panes).add(inFrame(at, 0, 0, 0.05), [[-width / 2, -height / 2, 0], [width / 2, -height / 2, 0], [width / 2, height / 2, 0], [-width / 2, height / 2, 0]], colours.glass);
  trim.box(at, 0.06, height, 0.14, colours.frame, ["-z", "-y", "+y"]);
  trim.box(inFrame(at, 0, 0.1, 0), width, 0.06, 0.14, colours.frame, ["-z", "-x", "+x"]);
  if (shutter === undefined) return;
  for (const side of [-1, 1]) trim.box(inFrame(at, side * (width / 2 + 0.33), 0, 0.03), 0.42, height + 0.1, 0.05, shutter, ["-z"]);
}

type AddWindow = (at: Frame, width?: number, height?: number) => void;

function addHomeFronts(parts: HouseParts, frame: Frame, { w, d, h, roof }: VillageHouse, roofM: number, doorColour: number, window: AddWindow, groundBelow: (place: Frame) => number): void {
  const floors = Math.max(1, Math.floor(h / floorM));
  const columns = Math.max(1, Math.floor(d / 2.8));
  for (let floor = 0; floor < floors; floor++) {
    const y = 1.5 + floorM * floor;
    for (let column = 0; column < columns; column++) {
      const z = -d / 2 + d / columns * (column + 0.5);
      window(inFrame(frame, w / 2 + 0.01, y, z, quarter));
      window(inFrame(frame, -w / 2 - 0.01, y, z, -quarter));
    }
    window(inFrame(frame, 0.9, y, d / 2 + 0.01));
    // On the ground floor, the door is there.
    if (floor > 0) window(inFrame(frame, doorX, y, d / 2 + 0.01));
    window(inFrame(frame, 0, y, -d / 2 - 0.01, Math.PI));
  }
  window(inFrame(frame, 0, h + 0.35 * roofM, d / 2 + 0.01), 0.7, 0.8);
  const door = inFrame(frame, doorX, 0, d / 2 + 0.02);
  addDoor(parts, door, roof, doorColour);
  // As many steps as the ground lies below the door.
  const dropM = -groundBelow(inFrame(door, 0, 0, 0.6));
  const steps = Math.min(9, Math.max(1, Math.ceil((dropM + 0.1) / 0.17)));
  for (let k = 0; k < steps; k++) parts.walls.box(inFrame(door, 0, 0.22 - 0.17 * k - 0.4, 0.25 + 0.28 * k), 1.4, 0.95, 0.6, colours.plinth, ["-z", "-y"]);
}

/** With a light above it, and a little roof for those who wait. */
function addDoor({ roofs, trim, panes }: HouseParts, door: Frame, roof: number, colour: number): void {
  trim.box(inFrame(door, 0, 1.28, 0), 1.34, 2.25, 0.08, colours.frame, ["-z", "-y"]);
  trim.box(inFrame(door, 0, 1.25, 0.02), 1.1, 2.15, 0.12, colour, ["-z"]);
  panes.add(inFrame(door, 0, 1.9, 0.09), [[-0.32, -0.22, 0], [0.32, -0.22, 0], [0.32, 0.22, 0], [-0.32, 0.22, 0]], colours.glass);
  const [x, back, front, deep] = [0.95, 2.95, 2.62, 0.95];
  roofs.add(door, [[-x, front, deep], [x, front, deep], [x, back, 0], [-x, back, 0]], roof);
  roofs.add(door, [[-x, back - 0.1, 0], [x, back - 0.1, 0], [x, front - 0.1, deep], [-x, front - 0.1, deep]], roof, 0.55);
  trim.add(door, [[-x, front - 0.1, deep], [x, front - 0.1, deep], [x, front, deep], [-x, front, deep]], roof, 0.7);
  trim.add(door, [[x, front - 0.1, deep], [x, back - 0.1, 0], [x, back, 0], [x, front, deep]], roof, 0.7);
  trim.add(door, [[-x, back - 0.1, 0], [-x, front - 0.1, deep], [-x, front, deep], [-x, back, 0]], roof, 0.7);
  for (const side of [-1, 1]) trim.box(inFrame(door, side * 0.8, 2.5, 0.3), 0.07, 0.5, 0.07, colours.door, ["-y", "+y"]);
}

function addBarnFronts(parts: HouseParts, frame: Frame, { w, d, h }: VillageHouse, roofM: number, window: AddWindow): void {
  const { trim } = parts;
  const front = inFrame(frame, 0, 0, d / 2);
  trim.box(inFrame(front, 0, 1.95, 0), 3.6, 3.7, 0.1, colours.barnTrim, ["-z"]);
  for (const side of [-1, 1]) {
    const leaf = inFrame(front, side * 0.78, 1.8, 0.03);
    trim.box(leaf, 1.5, 3.3, 0.12, colours.barnDoor, ["-z"]);
    for (const way of [-1, 1]) {
      const [dx, dy, half] = [way * 0.68, 1.55, 0.06];
      trim.add(inFrame(leaf, 0, 0, 0.075), [[-dx - half, -dy, 0], [-dx + half, -dy, 0], [dx + half, dy, 0], [dx - half, dy, 0]], colours.barnTrim);
    }
  }
  const loft = inFrame(front, 0, h + 0.2 + 0.3 * roofM, 0);
  trim.box(loft, 1.5, 1.4, 0.1, colours.barnTrim, ["-z"]);
  trim.box(inFrame(loft, 0, 0, 0.02), 1.2, 1.1, 0.12, colours.barnDoor, ["-z"]);
  for (const x of [-1, 1]) for (const z of [-1, 1]) trim.box(inFrame(frame, x * (w / 2 - 0.1), h / 2 + 0.2, z * (d / 2 - 0.1)), 0.26, h, 0.26, colours.barnTrim, ["-y", "+y"]);
  const columns = Math.max(1, Math.floor(d / 3.2));
  for (let column = 0; column < columns; column++) {
    const z = -d / 2 + d / columns * (column + 0.5);
    for (const side of [-1, 1]) window(inFrame(frame, side * (w / 2 + 0.01), 0.62 * h, z, side * quarter), 0.8, 0.6);
  }
}

function addTower({ walls, roofs, trim, panes }: HouseParts, frame: Frame, { d, h }: VillageHouse, wall: number): void {
  const topM = h + 12;
  const tower = inFrame(frame, 0, 0, -d / 2 - 1.4);
  walls.box(inFrame(tower, 0, topM / 2 - 0.6, 0), 3.6, topM + 1.2, 3.6, wall, ["-y", "+y"]);
  const corners = ringCorners(0, 0, topM, 2.81, 4);
  corners.forEach((corner, i) => roofs.add(tower, [[0, topM + 7.5, 0], corners[(i + 1) % 4], corner], colours.spire));
  trim.box(inFrame(tower, 0, topM + 8.5, 0), 0.1, 1.6, 0.1, colours.spireRod);
  for (let side = 0; side < 4; side++) {
    const louvre = inFrame(inFrame(tower, 0, topM - 2.2, 0, side * quarter), 0, 0, 1.82);
    panes.add(louvre, [[-0.4, -0.9, 0], [0.4, -0.9, 0], [0.4, 0.9, 0], [-0.4, 0.9, 0]], colours.glass);
    trim.add(inFrame(louvre, 0, -3.1, 0), Array.from({ length: 16 }, (_, i): Point => [0.7 * Math.cos(i * Math.PI / 8), 0.7 * Math.sin(i * Math.PI / 8), 0]), colours.clock);
  }
}
