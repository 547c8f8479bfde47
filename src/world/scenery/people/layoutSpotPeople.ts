import { seededRandom } from "../../space/random";
import type { ThemeId } from "../../records";
import { roadHalfWidthM } from "../../routes/roadProfile";
import { peopleMixes } from "./eventPeople";
import { pickWeightedRole, type Role, roleModelNames } from "./personRoles";

export interface SpotLayout {
  spot: keyof typeof peopleMixes;
  lengthM: number;
  /**
   * Place of the line at which a ride, sprint or climb ends, in metres along the route from the middle of the crowd.
   */
  lineAtM: number;
  side: "left" | "right";
  /** Share of the usual number of people. */
  density: number;
  most: number;
  seed: number;
  theme: ThemeId;
}

/** Somebody beside a race. */
export interface SpotMember {
  /** Name of their model. */
  name: string;
  role: Role;
  /** Row in the crowd: 0 stands at the barrier. */
  row: number;
  /** Metres along the route, from the middle of the crowd. */
  alongM: number;
  /** Metres to the left of the road's middle. */
  lateralM: number;
  /** Radians that they are turned from the route's heading. */
  yaw: number;
  scale: number;
}

const clearanceM = 1.85;
export const firstRowM = roadHalfWidthM + clearanceM + 0.45;
const rowGapM = 0.8;
/** Metres that somebody who kneels stays further back: behind a barrier, they need room for a leg. */
const kneeM = 0.25;
const elbowM = 0.7;
const marshalEveryM = 25;
/** How full each row is, from the first. */
const fullness = [1, 0.75, 0.5];
/** Metres to both sides of the line in which nobody leaves a gap. */
const packedM = 3;
/** How much less people like each row behind the first: they rather walk on along the barriers. */
const behindShare = 2.4;
/** Width of a group along the barriers: friends stand together. */
const groupM = 4;

interface Standing {
  alongM: number;
  row: number;
}

/** One side of a crowd: packed where the line is, in groups with gaps between them further away. */
export function layoutSpotPeople({
  spot,
  lengthM,
  lineAtM,
  side,
  density,
  most,
  seed,
  theme,
}: SpotLayout): SpotMember[] {
  const random = seededRandom(seed || 1);
  const { per10M, rows, mix } = peopleMixes[spot];
  const left = side === "left" ? 1 : -1;
  const members: SpotMember[] = [];
  const models = new Map<Role, readonly string[]>();
  const modelsOf = (role: Role) => {
    const known = models.get(role) ?? roleModelNames(role, theme);
    models.set(role, known);
    return known;
  };
  const add = (role: Role, name: string | undefined, { alongM, row }: Standing, lateralM: number, turn: number) => {
    if (
      !name ||
      members.length >= most ||
      members.some((other) => Math.hypot(other.alongM - alongM, other.lateralM - lateralM) < elbowM)
    )
      return;
    members.push({
      name,
      role,
      row,
      alongM,
      lateralM,
      yaw: -left * (Math.PI / 2 + turn),
      scale: 0.94 + 0.12 * random(),
    });
  };

  const marshals = modelsOf("marshal");
  for (let i = 0, atM = 6 - lengthM / 2; atM < lengthM / 2; i++, atM += marshalEveryM) {
    add("marshal", marshals[i % marshals.length], { alongM: atM + 1.2, row: 0 }, left * firstRowM, 0);
  }
  for (const place of standingRoom(rows, per10M * density, lengthM, lineAtM, random)) {
    const drawn = pickWeightedRole(random, mix);
    const role = place.row > 0 && (drawn === "child" || drawn === "photographer") ? "spectator" : drawn;
    const names = modelsOf(role);
    const name = names[Math.floor(random() * names.length)];
    const isKneeling = name?.includes("kneel") ?? false;
    const lateralM = left * (firstRowM + rowGapM * place.row + 0.25 * random() + (isKneeling ? kneeM : 0));
    // Most look towards the riders who are coming.
    const turn = ((0.5 * random() - 0.15) * Math.PI) / 4;
    add(role, name, place, lateralM, role === "photographer" ? 0.6 : turn);
  }
  return members;
}

/** Where people can stand, the best places first: at the line, and then where others are, too. */
function standingRoom(
  rows: number,
  per10M: number,
  lengthM: number,
  lineAtM: number,
  random: () => number,
): Standing[] {
  const dislike = Array.from({ length: Math.ceil(lengthM / groupM) + 1 }, () => 0.1 + 2 * random() ** 2);
  const places: (Standing & { order: number })[] = [];
  for (let row = 0; row < rows; row++) {
    const spacingM = 10 / (per10M * fullness[Math.min(row, fullness.length - 1)]);
    for (
      let alongM = -lengthM / 2 + random() * spacingM;
      alongM < lengthM / 2;
      alongM += spacingM * (0.75 + 0.5 * random())
    ) {
      const fromLineM = alongM - lineAtM;
      const toEndM = fromLineM > 0 ? lengthM / 2 - lineAtM : lengthM / 2 + lineAtM;
      const share =
        Math.abs(fromLineM) < packedM ? 0 : 0.45 + (0.55 * (Math.abs(fromLineM) - packedM)) / (toEndM - packedM);
      places.push({
        alongM,
        row,
        order: share * dislike[Math.floor((alongM + lengthM / 2) / groupM)] * (1 + behindShare * row),
      });
    }
  }
  return places.toSorted((one, other) => one.order - other.order);
}
