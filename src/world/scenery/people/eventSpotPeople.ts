import type { Steps } from "../../../core/steps";
import type { Place } from "../../records";
import { hash3 } from "../../space/random";
import { placementGroups } from "../catalog/placementGroups";
import { eventsNear } from "../../routes/eventSpots";
import type { PlacedPerson } from "../placement/placed";
import type { SectionPlacer } from "../placement/sectionPlacer";
import { layoutSpotPeople, type SpotMember } from "./layoutSpotPeople";

/** Metres past the line at which crowds end. */
const afterM = 12;
const crowds = {
  finish: { spot: "finish", lengthM: 70, density: 1, most: 90, mostLow: 30, salt: 11 },
  sprint: { spot: "sprint", lengthM: 80, density: 0.9, most: 50, mostLow: 20, salt: 17 },
  kom: { spot: "sprint", lengthM: 120, density: 0.7, most: 50, mostLow: 20, salt: 13 },
} as const;
const rightSalt = 7919;

export type SpotPerson = Omit<PlacedPerson, "y">;

/** Finds who stands beside the races of a section. Pauses after each person. */
export function* eventSpotPeople(placer: SectionPlacer): Steps<SpotPerson[]> {
  const {
    world: { def, theme },
    isLow,
  } = placer;
  const people: SpotPerson[] = [];
  if (!placementGroups(theme.id).has("people")) return people;
  for (const { kind, line } of eventsNear(placer.world, placer.section)) {
    if (kind === "start") continue;
    const { spot, lengthM, density, most, mostLow, salt } = crowds[kind];
    const middleM = line - lengthM / 2 + afterM;
    const members = (["left", "right"] as const).flatMap((side) =>
      layoutSpotPeople({
        spot,
        lengthM,
        lineAtM: line - middleM,
        side,
        theme: theme.id,
        most: Math.ceil((isLow ? mostLow : most) / 2),
        density: isLow ? density / 2 : density,
        seed: def.seed * 31 + salt + Math.round(line) + (side === "right" ? rightSalt : 0),
      }),
    );
    for (const [i, member] of members.entries()) {
      const place = placer.ground.ownSide(middleM + member.alongM, -member.lateralM);
      if (!place) continue;
      if (placer.ground.isFreeAtRace(...place, 0.3, 6))
        people.push(
          personAt(
            member,
            place,
            placer.ground.roadYaw(middleM + member.alongM),
            Math.round(line) * 131 + i,
            placer.isLow,
          ),
        );
      yield;
    }
  }
  return people;
}

function personAt(
  { name, role, row, yaw, scale }: SpotMember,
  [x, z]: Place,
  roadYaw: number,
  key: number,
  isLow: boolean,
): SpotPerson {
  const chance = hash3(key, 2, 92);
  const clip = row === 0 ? (chance < 0.5 ? "Clap" : "Wave") : chance < 0.25 ? "Clap" : "Idle";
  return {
    name,
    x,
    z,
    yaw: roadYaw + yaw,
    scale,
    key,
    isBehind: row > 0,
    ...(role === "spectator" && !isLow && { clip }),
  };
}
