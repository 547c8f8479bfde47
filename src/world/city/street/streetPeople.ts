import { unlikeOthers } from "../../scenery/people/unlikeOthers";
import type { CitySite, Side } from "../../records";
import { promenadeM } from "../sites/cityPaving";
import { plazaHeightAt } from "../sites/plaza";
import type { WalkerSpec } from "./cityDetailChunks";
import { floorAt, openFloorAt } from "./floorAt";
import { shirtColors } from "./props/people";
import {
  facing,
  kerbM,
  pavementM,
  sideFrame,
  type SideFrame,
  type Spot,
  spotAt,
  type StreetLifeContext,
  streetSpotFree,
} from "./streetLifeContext";

/** Width of the ground that a person takes: room for elbows, and for a gesture. */
export const personM = 0.5;

// In this file, `d` is always the route distance with whose piece of street somebody is drawn.

/** Picks a random shirt colour, or the next one that nobody wears who is seen with this person. */
function shirtFor({ rnd, dressed }: StreetLifeContext, { x, z }: Spot): number {
  const first = Math.floor(rnd() * shirtColors.length);
  const look = unlikeOthers(dressed, (attempt) => ({
    x,
    z,
    top: shirtColors[(first + 5 * attempt) % shirtColors.length],
  }));
  dressed.push(look);
  return look.top;
}

export function addPerson(
  ctx: StreetLifeContext,
  d: number,
  { x, z }: Spot,
  y: number,
  yaw: number,
  seated = false,
): void {
  const { out, rnd, taken } = ctx;
  const chunk = out.chunks.at(d);
  const person = { x, y, z, yaw, s: 0.94 + 0.12 * rnd(), c: shirtFor(ctx, { x, z }) };
  taken.take(person, 0, personM);
  (seated ? chunk.sit : rnd() < 0.35 ? chunk.coat : chunk.stand).push(person);
}

/** Adds somebody who talks, and may wave. */
export function addChatter(ctx: StreetLifeContext, d: number, { x, z }: Spot, y: number, yaw: number): void {
  const { out, rnd, taken } = ctx;
  taken.take({ x, z }, 0, personM);
  out.chunks.at(d).chat.push({ x, y, z, yaw, s: 0.96 + 0.08 * rnd(), c: shirtFor(ctx, { x, z }) });
}

/** Adds somebody who walks up and down, `lat` metres to the right of the road. Some don't walk alone. */
export function addWalker(ctx: StreetLifeContext, d: number, lat: number, range: number, speed: number): void {
  const { out, rnd, w } = ctx;
  const middle = spotAt(sideFrame(w, d, 1), lat);
  const { walkers } = out.chunks.at(d);
  const first: WalkerSpec = {
    d,
    lat,
    range,
    speed,
    phase: 100 * rnd(),
    pause: 1.5 + 2.5 * rnd(),
    c: shirtFor(ctx, middle),
    coat: rnd() < 0.35,
    floors: [pavementM, pavementM],
  };
  walkers.push(first);
  if (rnd() >= 0.35) return;
  const side = Math.sign(lat) || 1;
  // A pair of companions walks on either side, or both further out where the road is too near.
  const second = Math.abs(lat) - 0.7 < kerbM + 0.8 ? 1.4 : -0.7;
  for (const by of rnd() < 0.7 ? [0.7] : [0.7, second]) {
    walkers.push({
      ...first,
      d: d + (rnd() - 0.5) * 0.6,
      lat: lat + side * by,
      c: shirtFor(ctx, middle),
      coat: rnd() < 0.35,
    });
  }
}

export interface CrowdSpot extends Spot {
  count: number;
  radius: number;
  y?: number;
  side?: Side;
  ignored?: CitySite;
  plazaOnly?: boolean;
}

/** Adds people over a disc, who look at its middle. */
export function scatterCrowd(
  ctx: StreetLifeContext,
  d: number,
  { x, z, count, radius, y, side, ignored, plazaOnly }: CrowdSpot,
): void {
  const { w, rnd } = ctx;
  for (let i = 0; i < count; i++) {
    const angle = 2 * Math.PI * rnd();
    const out = radius * Math.sqrt(rnd());
    const spot = { x: x + Math.cos(angle) * out, z: z + Math.sin(angle) * out };
    // Promenades lie higher than the known ground: nobody stands there without a given height.
    if (
      !streetSpotFree(ctx, spot, 0.35, ignored) ||
      (y === undefined && w.field.riverClear(spot.x, spot.z) < promenadeM) ||
      (plazaOnly && plazaHeightAt(w, spot.x, spot.z) === undefined)
    )
      continue;
    addPerson(
      ctx,
      d,
      spot,
      y ?? (side ? floorAt(ctx, d, side, spot) : openFloorAt(ctx, spot)),
      facing(x - spot.x, z - spot.z) + (rnd() - 0.5) * 1.2,
    );
  }
}

/** Adds somebody at a table, who looks across it. */
export function seatAtTable(
  ctx: StreetLifeContext,
  d: number,
  { x, z }: Spot,
  y: number,
  { dx, dz }: Pick<SideFrame, "dx" | "dz">,
  along: number,
  across: -1 | 1,
  distance: number,
): void {
  const out = across * distance;
  addPerson(
    ctx,
    d,
    { x: x + along * dx - out * dz, z: z + along * dz + out * dx },
    y,
    facing(across * dz, -across * dx),
    true,
  );
}

/**
 * Adds a circle of people who look at its middle. It is left out at low graphics quality. Paving may end between them.
 */
export function addTalkingCircle(
  given: StreetLifeContext,
  d: number,
  frame: SideFrame,
  out: number,
  along: number,
  floor: (spot: Spot) => number,
): void {
  const ctx = { ...given, out: given.busy };
  const { rnd } = ctx;
  const middle = spotAt(frame, out, along);
  const count = 3 + Math.floor(2 * rnd());
  for (let j = 0; j < count; j++) {
    const angle = (2 * Math.PI * j) / count + 0.4 * rnd();
    const spot = { x: middle.x + 0.55 * Math.cos(angle), z: middle.z + 0.55 * Math.sin(angle) };
    if (streetSpotFree(ctx, spot, 0.35))
      addChatter(ctx, d, spot, floor(spot), facing(middle.x - spot.x, middle.z - spot.z));
  }
}
