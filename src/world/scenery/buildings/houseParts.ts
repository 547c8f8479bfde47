import type { Point } from "../../mesh/polygons";
import { ringCorners } from "../../mesh/solids";
import type { VillageHouse } from "../../records";
import { hash3 } from "../../space/random";
import { isNeighbour } from "../villages/neighbours";
import { Facets, type Frame, inFrame } from "./facets";
import { addAdobe, adobeUpperZ } from "./houseAdobe";
import { houseColours as colours } from "./houseColours";
import { addCanopy, addDoor, addPorch, builtDoorM, porchDeepM } from "./houseDoor";
import type { HouseDress } from "./houseDress";
import { columnsOf, frontOpenings, sideOpenings } from "./houseOpenings";
import type { HouseStand } from "./houseStand";
import { addChimney, addDormer, addRoof, addSnow, type Cover, type RoofShape } from "./houseRoof";
import { addFrame, addTimber } from "./houseTimber";
import { addDripLine, addWalls, baseM, boardTile, plinth, stain, type Wall, weatherboardTile } from "./houseWalls";
import { addWindow, type WindowLook } from "./houseWindows";
import { addWing, type Wing } from "./houseWing";

/** What the houses of a section are made of, by material. */
export class HouseParts {
  readonly walls = new Facets(3);
  readonly roofs = new Facets(2);
  readonly trim = new Facets(0);
  readonly panes = new Facets(0);
  /** Behind these, somebody has the light on at night. */
  readonly litPanes = new Facets(0);
}

const firstFloorM = 2.85;
/** Height of a roof for half its width. */
const pitches = { home: 0.9, barn: 0.75 };
/** By the sun, against the photo of tiles, which is dark. */
const bleached = { street: 1.45, usual: 1.3 };
/** Tiles that are drawn out so far look like the waves of iron sheets. */
const ironTile = [0.7, 9] as const;
const quarter = Math.PI / 2;
const plainDress: HouseDress = { shutters: [colours.shutter], doors: [colours.door], surround: colours.frame };

/** In the house's own frame, whose front looks along +z. Returns how high its roof is, and what its walls wear. `worn`: by the houses around it. */
export function addHouse(
  parts: HouseParts, house: VillageHouse, { y, lowest, yaw }: HouseStand, origin: Point, random: () => number, groundAt: (x: number, z: number) => number, dress = plainDress, worn: readonly number[] = [],
): { roofM: number; coat: number } {
  const { x, z, w, d, h, kind } = house;
  const isBarn = kind === "barn";
  const wall = isBarn && (Math.floor(0.37 * x + 0.53 * z) & 1) === 1 ? colours.barnRed : house.wall;
  const frame: Frame = { x: x - origin[0], y: y - origin[1], z: z - origin[2], yaw };
  const plinthM = y - lowest + 0.85;
  parts.walls.box(inFrame(frame, 0, 0.25 - plinthM / 2, 0), w + 0.2, plinthM, d + 0.2, colours.plinth, ["-y"]);
  const groundBelow = (place: Frame) => groundAt(place.x + origin[0], place.z + origin[2]) - y;
  const chance = (salt: number) => hash3(Math.round(x), Math.round(z), salt);
  const oneOf = (list: readonly number[], salt: number) => list[Math.floor(chance(salt) * list.length)];
  const isHome = kind === "house";
  const isAdobe = isHome && chance(422) < (dress.adobe ?? 0);
  const street = dress.iron ?? (isNeighbour(house) ? dress.street : undefined);
  const roof: Cover = { colour: street ? oneOf(street.tiles, 414) : house.roof, brightness: (street ? bleached.street : bleached.usual) * (0.82 + 0.3 * chance(408)), snow: dress.snow, tile: dress.iron && ironTile };
  const pitch = isBarn ? pitches.barn : street?.pitch ?? pitches.home;
  const shape: RoofShape = { highM: w / 2 * pitch, gable: isHome && chance(415) < (dress.hips ?? 0) ? 0.62 : 1 };
  const hasPorch = isHome && !(dress.balcony && h > 4.9) && chance(416) < (dress.porches ?? 0);
  const columns = columnsOf(d);
  const wing: Wing | undefined = isHome && !dress.snow && chance(417) < (dress.wings ?? 0)
    ? { side: chance(418) < 0.5 ? 1 : -1, z: -d / 2 + d / columns * (columns > 2 ? 1.5 : 0.5), halfM: Math.min(1.6, d / columns / 2 - 0.05), outM: 1.1 } : undefined;
  const { cladding } = dress;
  const isClad = isHome && !isAdobe && cladding !== undefined && chance(401) < cladding.share;
  // Two red houses beside each other would look like one and its copy.
  const fresh = isClad ? cladding.colours.filter((colour) => !worn.includes(colour)) : [];
  const clad = isClad ? oneOf(fresh.length > 0 ? fresh : cladding.colours, 402) : wall;
  // Of a low house, boards above the floor cover the gables only.
  const splitM = isClad && cladding.from === "ground" && cladding.to === "ridge" ? 0.2 : h > 4.9 ? firstFloorM : h + 0.2;
  const isBelow = isClad && cladding.to === "floor";
  const plain: Wall = { colour: wall, tile: isBarn ? boardTile : undefined };
  // What covers the ground floor only is stone.
  const cover: Wall = isClad ? { colour: clad, tile: isBelow ? undefined : cladding.isLevel ? weatherboardTile : boardTile } : plain;
  const [below, above] = isBelow ? [cover, plain] : [plain, cover];
  const board = dress.corners ?? dress.beams ?? dress.balcony ?? colours.door;
  const tone = 0.9 + 0.14 * chance(407);
  const hasShutters = isHome && (wall & 1) === 1;
  const upperZ = isAdobe ? adobeUpperZ(house) : d / 2;
  const openings = isBarn ? [] : [...sideOpenings(house, wing, upperZ, hasShutters, chance), ...frontOpenings(house, upperZ)];
  const hasChimney = isHome && random() < 0.85;
  const roofM = isAdobe ? addAdobe(parts, frame, house, wall, tone, hasChimney) : shape.highM;
  addDripLine(parts.walls, frame, house, groundBelow, dress.snow);
  if (!isAdobe) {
    addWalls(parts.walls, frame, house, shape, splitM, below, above, tone);
    if (isHome) addTimber(parts.trim, frame, house, shape, dress, openings);
    addRoof(parts, frame, house, shape, roof, board);
    if (hasChimney) addChimney(parts, frame, house, roofM);
  }
  if (wing) {
    const split = Math.min(splitM, h + 0.2);
    const bands = [
      { from: 0.2, to: baseM, wall: plinth, low: stain(0.2), high: 0.9 },
      { from: baseM, to: split, wall: below, low: 0.85 * tone, high: tone },
      { from: split, to: h + 0.2, wall: above, low: tone, high: tone },
    ];
    addWing(parts, frame, house, roofM, wing, plinthM, bands.filter(({ from, to }) => to > from + 0.01), roof, board);
    const own = openings.filter(({ wall: turn, outM }) => turn % 2 === 1 && outM > w / 2).map((opening) => ({ ...opening, x: 0 }));
    if (dress.beams) addFrame(parts.trim, inFrame(frame, wing.side * (w / 2 + wing.outM), 0, wing.z, wing.side * quarter), wing.halfM, h, own, dress.beams);
  }
  if (dress.snow) addSnow(parts.trim, frame, house, roofM, dress.snow);

  let windows = 0;
  const look: WindowLook = { surround: isClad && dress.iron ? board : dress.surround, frame: oneOf(windowFrames, 409), hasTransom: chance(410) < 0.5, curtain: oneOf(curtains, 419), flowers: isHome && !dress.snow && chance(420) < 0.5 ? oneOf(flowers, 421) : undefined };
  const shutter = hasShutters ? oneOf(dress.shutters, 403) : undefined;
  const window = (at: Frame, width = 0.95, height = 1.15, isFlat = false) => {
    const draw = chance(300 + windows++);
    addWindow(parts, at, width, height, isFlat ? { ...look, isFlat } : width > 0.8 ? { ...look, shutter } : look, draw < 1 / 3, Math.floor(1e6 * draw));
  };
  if (isBarn) addBarnFronts(parts, frame, house, roofM, window);
  else {
    for (const { wall: turn, x: aside, y: up, width, height, outM, isDoor } of openings) {
      if (!isDoor) window(inFrame(inFrame(frame, 0, 0, 0, turn * quarter), aside, up, outM + 0.01), width, height, turn === 2);
    }
    if (!isAdobe) for (const turn of [0, Math.PI]) window(inFrame(inFrame(frame, 0, 0, 0, turn), 0, h + 0.35 * roofM, d / 2 + 0.01), 0.7, 0.8, turn > 0);
    addEntrance(parts, frame, house, roof, oneOf(dress.doors, 404), hasPorch ? plinthM : 0, groundBelow);
  }
  if (isHome && !wing && !street && w > 7 && chance(411) < (dress.dormers ?? 0)) {
    for (const side of [-1, 1]) window(addDormer(parts, inFrame(frame, 0, 0, -0.15 * d, side * quarter), house, roofM, above.colour, roof, board), 0.75, 0.85);
  }
  if (kind === "church") addTower(parts, frame, house, wall);
  return { roofM, coat: clad };
}

const windowFrames = [colours.frame, colours.frame, 0x5B4030, 0x4A5357];
const curtains = [colours.curtain, colours.curtain, 0xD9B98A, 0xB9C7CF, 0xC98F7C] as const;
const flowers = [0xC8322C, 0xC8322C, 0xD9607E, 0xE8E0D0, 0xD98A2B] as const;

type AddWindow = (at: Frame, width?: number, height?: number, isFlat?: boolean) => void;

/** `porchM`: how deep the floor of its porch reaches down, 0 without one. */
function addEntrance(parts: HouseParts, frame: Frame, { w, d }: VillageHouse, roof: Cover, doorColour: number, porchM: number, groundBelow: (place: Frame) => number): void {
  const door = inFrame(frame, builtDoorM, 0, d / 2 + 0.02);
  addDoor(parts, door, doorColour);
  const canopy = porchM > 0 ? { aside: -builtDoorM, x: w / 2 + 0.05, deep: porchDeepM } : { aside: 0, x: 0.95, deep: 0.95 };
  addCanopy(parts, inFrame(door, canopy.aside, 0, 0), canopy.x, canopy.deep, roof);
  if (porchM > 0) addPorch(parts, inFrame(frame, 0, 0, d / 2), w / 2, porchM);
  const outM = porchM > 0 ? porchDeepM - 0.2 : 0;
  // As many steps as the ground lies below the door.
  const dropM = -groundBelow(inFrame(door, 0, 0, outM + 0.6));
  const steps = Math.min(9, Math.max(1, Math.ceil((dropM + 0.1) / 0.17)));
  for (let k = 0; k < steps; k++) parts.walls.box(inFrame(door, 0, 0.22 - 0.17 * k - 0.4, outM + 0.25 + 0.28 * k), 1.4, 0.95, 0.6, colours.plinth, ["-z", "-y"]);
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
    panes.add(louvre, [[-0.4, -0.9, 0], [0.4, -0.9, 0], [0.4, 0.9, 0], [-0.4, 0.9, 0]], colours.glass, 0.45, { isMirror: true });
    trim.add(inFrame(louvre, 0, -3.1, 0), Array.from({ length: 16 }, (_, i): Point => [0.7 * Math.cos(i * Math.PI / 8), 0.7 * Math.sin(i * Math.PI / 8), 0]), colours.clock);
  }
}
