import type { Steps } from "../../../../core/steps";
import { stoneCellSpec } from "../../../scenery/stone/stoneCells";
import type { GroundPoint } from "../../../scenery/stone/stoneMeshBuilder";
import { cathedralButtress } from "./cathedralButtress";
import {
  aisleZ,
  type CathedralContext,
  choirX,
  clerestoryZ,
  crossing,
  eaves,
  palette,
  type Side,
  sides,
} from "./cathedralContext";
import { cathedralTower, towerZ } from "./cathedralTower";
import { ambulatoryR, choir, choirCorner } from "./choir";
import { crossingTurret } from "./crossingTurret";
import { aisles, clerestory, roofs } from "./nave";
import { cathedralPlatform } from "./platform";
import { transeptFront } from "./transept";
import { westFront } from "./westFront";

/** Builds the whole church, with a pause after each part. */
export function* cathedralBody(context: CathedralContext, platte: boolean): Steps {
  if (platte) {
    cathedralPlatform(context);
    yield;
  }
  aisles(context);
  yield;
  clerestory(context);
  yield;
  yield* roofs(context);
  yield* choir(context);
  yield;
  for (const buttress of [...buttresses(1), ...buttresses(-1), ...choirButtresses()]) {
    cathedralButtress(context, ...buttress);
    yield;
  }
  for (const s of sides) {
    transeptFront(context, s);
    yield;
  }
  westFront(context);
  for (const z of [-towerZ, towerZ]) {
    yield;
    yield* cathedralTower(context, z);
  }
  yield;
  for (const s of sides) besideTower(context, s);
  crossingTurret(context);
}

type Buttress = readonly [base: GroundPoint, dir: GroundPoint, span: number, depth: number];

/** Buttresses of one side: between the bays of nave and choir, and on the aisles of the transept. */
function buttresses(s: Side): Buttress[] {
  return [
    ...[-38.4, -29.8, -21.2, -12.6, -3.4, 25.4, 34, 42, 49.4].map((x): Buttress => [
      [x, aisleZ * s],
      [0, -s],
      aisleZ - clerestoryZ,
      3.6,
    ]),
    [[crossing.aisleFrom, 32.75 * s], [1, 0], 7.5, 3.4],
    [[crossing.aisleTo, 32.75 * s], [-1, 0], 7.5, 3.4],
  ];
}

function choirButtresses(): Buttress[] {
  return [1, 2, 3, 4, 5, 6].map((k) => {
    const base = choirCorner(k, ambulatoryR);
    return [base, [(choirX - base[0]) / ambulatoryR, -base[1] / ambulatoryR], ambulatoryR - clerestoryZ, 7.5];
  });
}

/** Closes the upper wall where nave and tower meet. */
function besideTower({ b }: CathedralContext, s: Side): void {
  const [z0, z1] = [8.5 * s, 15 * s].toSorted((one, other) => one - other);
  b.box(-47, 19, z0, -46.2, eaves, z1, palette.main, stoneCellSpec("BLIND", 2.8, 5.6, [-47, 19, z0]), {
    skip: ["-x", "-y"],
  });
}
