import type { Steps } from "../../../../core/steps";
import type { PlacedLandmark, RouteLandmarkKind } from "../../landmarks/siting/placedLandmark";
import { routeLandmarks } from "../../landmarks/siting/routeLandmarks";
import { placeBeside } from "../../placement/housePlot";
import type { SectionPlacer } from "../../placement/sectionPlacer";
import { standThere } from "./neighbours";

/**
 * Metres to the landmark's own right and front, and the angle in which somebody looks: 0 is to its front, a quarter
 * turn to its right.
 */
type Visitor = readonly [along: number, ahead: number, turn: number, who?: "child"];

interface Visit {
  /** Height of the floor above the landmark's base. */
  floorM: number;
  /** People at the landmark. Slow machines show only every other one. */
  people: readonly Visitor[];
}

const right = Math.PI / 2;
const left = -right;
const away = Math.PI;

const visits: Readonly<Partial<Record<RouteLandmarkKind, Visit>>> = {
  // Before the stalls and behind them, beside the fountain, and on the steps to the road.
  marktplatz: {
    floorM: 0.12,
    people: [
      [7.4, 12.2, right],
      [7.5, 13, 1.2, "child"],
      [-7.5, 6.6, left],
      [-7.4, 14.2, left],
      [0.3, 18.2, right],
      [12.2, 13, left],
      [1.2, 18.4, left],
      [-12.1, 6, right],
      [-3.7, 8.6, 1],
      [-4.3, 9.4, 1.2, "child"],
      [7.5, 5.2, right],
      [-6.2, 17.2, 0.3],
      [3.9, 9.2, -0.9],
      [-12.1, 13, right],
    ],
  },
  // Each team beside its target, and between them a player who has just thrown.
  eisstockbahn: {
    floorM: 0.1,
    people: [
      [11, -0.6, left],
      [-12.2, -2.6, right],
      [15.9, 2.6, left],
      [-15.8, 2.2, right],
      [13.1, -2.9, left],
      [-11.6, 2.9, 1.9],
      [2.4, -3.4, 0.5],
    ],
  },
  aussichtspunkt: {
    floorM: 0.35,
    people: [
      [-2.2, -6.5, away],
      [-1.3, -6.4, 2.8],
    ],
  },
  fischerhafen: {
    floorM: 1.3,
    people: [
      [6.6, 1.6, away],
      [2.6, 4.2, right],
      [3.5, 4.4, left],
    ],
  },
};

/** Who has come to see the great sights, or has work there. */
export function* placeLandmarkVisitors(placer: SectionPlacer): Steps {
  const {
    world,
    world: { def },
    section: { a, b },
  } = placer;
  for (const landmark of routeLandmarks(def.id, world)) {
    const visit = landmark.at >= a && landmark.at < b ? visits[landmark.kind] : undefined;
    if (!visit) continue;
    visitLandmark(placer, landmark, visit);
    yield;
  }
}

function visitLandmark(placer: SectionPlacer, landmark: PlacedLandmark, { floorM, people }: Visit): void {
  const {
    world: {
      def: { seed },
    },
    isLow,
  } = placer;
  for (const [i, [along, ahead, turn, who]] of people.entries()) {
    if (isLow && i % 2 === 1) continue;
    const key = seed * 31 + Math.round(landmark.at) * 7 + i;
    standThere(
      placer,
      who ? { role: who } : { role: "spectator", clip: "Idle" },
      placeBeside(landmark, along, ahead),
      landmark.yaw + turn,
      key,
      landmark.y + floorM,
    );
  }
}
