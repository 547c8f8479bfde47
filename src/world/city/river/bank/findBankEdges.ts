import type { Steps } from "../../../../core/steps";
import type { HeightAt } from "../../../landscape/buildSite";
import type { CitySite, RoutePath, Side, WorldLayout, WorldSection } from "../../../records";
import { besideRoute } from "../../../routes/besideRoute";
import { riverSteps } from "../../sites/riverSteps";
import { riverBridgeKinds } from "../riverBridgeKinds";
import type { BankPlace } from "./bankSamples";
import { bankToBridge, besideM } from "./bankToBridge";

const stepM = 8;
/** Least distance along the route between two places of an edge: closer ones give it no clear direction. */
const leastAheadM = 1;
const longestM = 200;
const fewestPoints = 3;
/** Height above the water at which a slope ends and the quay begins. */
export const quayM = 1.6;
/** Height of the towpath above the water. */
export const towpathM = 1.8;
/** Most by which the water's level may change along one towpath, which is level. Beyond that, a new one begins. */
const levelSpreadM = 0.8;

/** A stretch of the river bank beside the road. */
export interface BankEdge {
  /** Places along the edge, in the direction of the route. */
  kante: BankPlace[];
  /** Side on which the water lies, for somebody who looks along the route. */
  wasserSeite: Side;
  wasser: number;
  /** Height of the path at the water. */
  unten: number;
  /** Whether it begins in the open, beside a bridge. */
  freierAnfang: boolean;
}

interface BankPoint extends BankPlace {
  level: number;
}

const known = new WeakMap<Pick<WorldSection, "a" | "b">, readonly BankEdge[]>();

/**
 * The banks beside a section of a world, first on the right, then on the left. Where one gets too long, or the water's
 * level changes too much, the next one begins at its last place. They are found once.
 */
export function* findBankEdges(
  world: WorldLayout,
  section: Pick<WorldSection, "a" | "b">,
  late: () => boolean,
): Steps<readonly BankEdge[]> {
  const found = known.get(section) ?? (yield* searchBanks(world, section, late));
  known.set(section, found);
  return found;
}

function* searchBanks(
  world: WorldLayout,
  section: Pick<WorldSection, "a" | "b">,
  late: () => boolean,
): Steps<BankEdge[]> {
  const { route } = world;
  // Not the drawn ground, which is coarse from afar, or banks would lie elsewhere on each ride.
  const heightAt: HeightAt = (x, z) => world.grid.heightAt(x, z);
  const edges: BankEdge[] = [];
  const bridges = world.bridges.spansIn(section.a - 60, section.b + 60);
  // The next section begins with the same point.
  const first = Math.ceil(section.a / stepM) * stepM;
  const last = Math.min(route.length, Math.ceil(section.b / stepM) * stepM);
  for (const side of [1, -1] as const) {
    let edge: BankEdge | undefined;
    const close = () => {
      const last = edges.at(-1);
      if (edge && edge.kante.length >= fewestPoints) edges.push(edge);
      // What is left of a long bank is too short for a piece of its own, and belongs to the last one.
      else if (edge && last && last.kante.at(-1) === edge.kante[0]) extend(last, edge);
      edge = undefined;
    };
    for (let d = first; d < last + stepM; d += stepM) {
      const atM = Math.min(d, last);
      const isOpen = !bridges.some(([from, to]) => from - 60 < atM && atM < to + 60) && !isAtRiverSteps(atM, side);
      const point = isOpen ? bankPointAt(world, atM, side, heightAt) : undefined;
      if (edge && point && !isAhead(route, atM, edge.kante.at(-1)!, point)) {
        if (late()) yield;
        continue;
      }
      if (point && !isBlocked(world.scenery.citySites(), point)) {
        if (edge && isComplete(edge, point)) {
          const joint = edge.kante.at(-1)!;
          close();
          edge = edgeAt(side, point.level, joint);
        }
        edge ??= edgeAt(side, point.level);
        edge.kante.push({ x: point.x, z: point.z });
        edge.wasser = Math.min(edge.wasser, point.level);
        edge.unten = Math.max(edge.unten, point.level + towpathM);
      } else {
        close();
      }
      if (late()) yield;
    }
    close();
  }
  for (const edge of edges) {
    const { kante } = edge;
    const toBridge = edges.some((other) => other.kante.at(-1) === kante[0])
      ? undefined
      : bankToBridge(world, kante, quayM, heightAt);
    kante.unshift(...(toBridge ?? []));
    edge.freierAnfang = toBridge !== undefined;
    if (late()) yield;
  }
  return edges;
}

function edgeAt(wasserSeite: Side, level: number, ...kante: BankPlace[]): BankEdge {
  return { kante, wasserSeite, wasser: level, unten: level + towpathM, freierAnfang: false };
}

/** Lengthens an edge by a piece that begins where it ends. */
function extend(edge: BankEdge, { kante, wasser, unten }: BankEdge): void {
  edge.kante.push(...kante.slice(1));
  edge.wasser = Math.min(edge.wasser, wasser);
  edge.unten = Math.max(edge.unten, unten);
}

function isComplete({ kante, wasser, unten }: BankEdge, { level }: BankPoint): boolean {
  return kante.length * stepM >= longestM || Math.max(unten - towpathM, level) - Math.min(wasser, level) > levelSpreadM;
}

/**
 * Inside a bend, what lies straight beside the road may run back along the bank for a while. A quay must not turn with
 * it.
 */
function isAhead(route: RoutePath, d: number, last: BankPlace, { x, z }: BankPlace): boolean {
  const { dirX, dirZ } = route.pointAt(d);
  return (x - last.x) * dirX + (z - last.z) * dirZ >= leastAheadM;
}

function isAtRiverSteps(d: number, side: Side): boolean {
  return side === riverSteps.side && riverSteps.from < d && d < riverSteps.to - stepM / 2;
}

/** Where the slope beside the road comes down to the water. */
function bankPointAt({ route, field }: WorldLayout, d: number, side: Side, heightAt: HeightAt): BankPoint | undefined {
  const placeAt = (lateralM: number) => besideRoute(route, d, side * lateralM);
  const clearAt = (lateralM: number) => {
    const { x, z } = placeAt(lateralM);
    return field.riverClear(x, z);
  };
  if (clearAt(80) >= 70 || clearAt(0) <= 50) return undefined;
  let lateralM = 40;
  while (lateralM < 260 && clearAt(lateralM + 3) > 16) lateralM += 3;
  for (; lateralM <= 262; lateralM += 0.25) {
    const { x, z } = placeAt(lateralM);
    const clearM = field.riverClear(x, z);
    if (clearM > 16) continue;
    const river = clearM < 0.5 ? undefined : field.riverAt(x, z);
    if (!river) return undefined;
    if (heightAt(x, z) <= river.alt + quayM) return { x, z, level: river.alt };
  }
  return undefined;
}

/** Whether something stands there that brings a bank of its own, such as a bridge. */
function isBlocked(sites: readonly CitySite[], place: BankPlace): boolean {
  return sites.some((site) => {
    const awayM = Math.hypot(place.x - site.x, place.z - site.z);
    if (site.r > 0 && awayM < site.r + 8) return true;
    return riverBridgeKinds.includes(site.kind) && awayM < 900 && besideM(site, place) < 34;
  });
}
