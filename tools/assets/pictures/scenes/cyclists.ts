import { defaultLook } from "../../../../src/world/riders/looks";
import { ownHairColor } from "../../../../src/world/riders/namePicks";
import { placed } from "../../kit/mesh";
import type { Thing } from "../draw/plate";
import { bike } from "../things/bike";
import type { Outfit } from "../things/figure";
import { placedAll } from "../things/shapes";
import { rider } from "../things/rider";
import { riding, type Riding } from "../things/ridingPose";
import type { Road } from "../things/road";

const { accent, ...firstLook } = defaultLook;
const own = { ...firstLook, collar: accent };

/** The few people who ride through all pictures. */
export const people = {
  orange: { jersey: 0xff7a48, shorts: 0x0d3844, helmet: 0xf1f6f2, skin: 0xdfa37f, shoes: 0xf1f6f2, frame: 0x16808a },
  ice: {
    jersey: 0xa9eee2,
    shorts: 0x0f3440,
    helmet: 0xff8152,
    skin: 0xb67a57,
    shoes: 0xf1f6f2,
    frame: 0xff8152,
    hair: 0x2c1c17,
  },
  petrol: {
    jersey: 0x1b8f95,
    shorts: 0x0b2c37,
    helmet: 0xffc596,
    skin: 0xe8b594,
    shoes: 0x12303a,
    frame: 0xeaf3ef,
    hair: 0xb9713d,
  },
  white: { jersey: 0xf3f1e6, shorts: 0x123f4c, helmet: 0x1b8f95, skin: 0x7d4d36, shoes: 0xff8152, frame: 0xffb067 },
  /** Dressed like every rider who is new to the program. */
  ownMan: own,
  ownWoman: { ...own, hair: ownHairColor },
  sun: { jersey: 0xffc060, shorts: 0x14323c, helmet: 0x12303a, skin: 0xdfa37f, shoes: 0xf1f6f2, frame: 0x0f5f6c },
} satisfies Record<string, Outfit & { frame: number }>;

export type Person = keyof typeof people;

/**
 * Puts somebody on a bike at the origin, facing +Z. `cell` is the finest detail in metres: coarse for those far away.
 */
export function cyclist(who: Person, pose: Riding, cell: number): Thing[] {
  return [...bike(people[who].frame, pose.crank ?? 2.2), ...rider(riding(pose), people[who], cell)];
}

export function onRoad(road: Road, along: number, beside: number, things: readonly Thing[]): Thing[] {
  const { at, yaw, grade } = road.at(along, beside);
  return placedAll(things, placed({ at, turned: [-Math.atan(grade), yaw, 0] }));
}
