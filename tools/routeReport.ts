import { createHash } from "node:crypto";
import type { RoutePath, WorldLayout } from "../src/world/records";
import { meetsItself } from "../src/world/landscape/links/meetsItself";
import { cityFeatures } from "./cityPlan";
import { biggestClimb, summits } from "./routeClimbs";
import { routeFeatures, type RouteFeature } from "./routeFeatures";

export interface RouteReport {
  id: string;
  lapM: number;
  ascentM: number;
  highest: { alt: number; atM: number };
  steepest: { pct: number; atM: number };
  summitsM: number[];
  climbM: number;
  /** Lengths of the two straights that close the loop. */
  fitsM: number[];
  crossings: number;
  /** The nearest that two stretches come to each other which lie more than 900 m apart on the lap. */
  nearestM: number;
  /** Changes with any sample of the road. Best times belong to a course: whoever changes it raises `course`. */
  samples: string;
  bridges: { atM: number; lengthM: number }[];
  features: RouteFeature[];
  forks: string[];
}

export function reportRoute(world: WorldLayout): RouteReport {
  const { def, route, bridges, junctions, links } = world;
  const highest = route.alts.indexOf(route.maxAlt);
  const steepest = route.grades.indexOf(route.maxGrade);
  return {
    id: def.id,
    lapM: route.length,
    ascentM: route.ascentM,
    highest: { alt: route.maxAlt, atM: highest * route.ds },
    steepest: { pct: route.maxGrade, atM: steepest * route.ds },
    summitsM: summits(route),
    climbM: biggestClimb(route),
    fitsM: def.path.steps.flatMap(({ fit, len }) => (fit ? [len] : [])),
    ...stretches(route),
    samples: checksum(route),
    bridges: bridges.spansIn(0, route.length).map(([from, to]) => ({ atM: (from + to) / 2, lengthM: to - from })),
    features: [...routeFeatures(world), ...(def.city ? cityFeatures(world) : [])].sort((a, b) => a.atM - b.atM),
    forks: [
      ...junctions.map(({ id, kind, atM, joinM, linkM, climbM }) => {
        const { route: link } = links[id];
        const fault = meetsItself(link, link.ds) ? ", MEETS ITSELF" : "";
        return `${kind} from ${km(atM)} to ${km(joinM)} km, ${km(linkM)} km long, climbs ${Math.round(climbM)} m${fault}`;
      }),
      ...links.filter(({ junction }) => junction < 0).map(({ route: spur }) => `spur of ${Math.round(spur.length)} m`),
    ],
  };
}

export function printReport(report: RouteReport): string {
  const {
    id,
    lapM,
    ascentM,
    highest,
    steepest,
    summitsM,
    climbM,
    fitsM,
    crossings,
    nearestM,
    samples,
    bridges,
    features,
    forks,
  } = report;
  return [
    `${id}: ${km(lapM)} km, ${Math.round(ascentM)} m up, samples ${samples}`,
    `  highest ${Math.round(highest.alt)} m at km ${km(highest.atM)}, steepest ${steepest.pct.toFixed(1)} % at km ${km(steepest.atM)}`,
    `  biggest climb ${Math.round(climbM)} m, summits at km ${summitsM.map(km).join(", ") || "-"}`,
    `  closing straights ${fitsM.map(Math.round).join(" and ")} m, crosses itself ${crossings} times, stretches at least ${Math.round(nearestM)} m apart`,
    "  km      feature                         wanted    real",
    ...features.map(
      ({ atM, name, wanted, real, unit }) =>
        `  ${km(atM).padEnd(7)} ${name.padEnd(29)} ${`${Math.round(wanted)} ${unit}`.padStart(8)} ${`${Math.round(real)} ${unit}`.padStart(8)}`,
    ),
    `  bridges: ${bridges.map(({ atM, lengthM }) => `${Math.round(lengthM)} m at km ${km(atM)}`).join(", ")}`,
    ...forks.map((fork) => `  fork: ${fork}`),
  ].join("\n");
}

function km(distanceM: number): string {
  return (distanceM / 1000).toFixed(2);
}

/** Checksum of a road to the millimetre, so that the last digits of another machine don't count. */
function checksum({ xs, zs, alts }: RoutePath): string {
  const hash = createHash("sha256");
  for (const values of [xs, zs, alts]) hash.update(Int32Array.from(values, (value) => Math.round(value * 1000)));
  return hash.digest("hex").slice(0, 12);
}

const pointEveryM = 10;
const reachM = 600;

function stretches(route: RoutePath): { crossings: number; nearestM: number } {
  const count = Math.floor(route.length / pointEveryM);
  const points = Array.from({ length: count }, (_, i) => route.pointAt((i * route.length) / count));
  const cells = new Map<string, number[]>();
  const cellOf = (x: number, z: number) => `${Math.floor(x / reachM)},${Math.floor(z / reachM)}`;
  points.forEach(({ x, z }, i) => cells.set(cellOf(x, z), [...(cells.get(cellOf(x, z)) ?? []), i]));
  let crossings = 0;
  let nearestM = reachM;
  points.forEach((a, i) => {
    for (const dx of [-reachM, 0, reachM]) {
      for (const dz of [-reachM, 0, reachM]) {
        for (const j of cells.get(cellOf(a.x + dx, a.z + dz)) ?? []) {
          const apart = Math.min(j - i, count - j + i);
          if (apart < 2) continue;
          const distanceM = Math.hypot(points[j].x - a.x, points[j].z - a.z);
          if (
            distanceM < 2 * pointEveryM &&
            crosses(a, points[i + 1] ?? points[0], points[j], points[j + 1] ?? points[0])
          )
            crossings++;
          if (apart * pointEveryM > 900) nearestM = Math.min(nearestM, distanceM);
        }
      }
    }
  });
  return { crossings, nearestM };
}

type Point = { x: number; z: number };

function crosses(a: Point, b: Point, c: Point, d: Point): boolean {
  const side = (p: Point, q: Point, r: Point) => Math.sign((q.x - p.x) * (r.z - p.z) - (q.z - p.z) * (r.x - p.x));
  return side(a, b, c) !== side(a, b, d) && side(c, d, a) !== side(c, d, b);
}
