import type { Steps } from "../../../core/steps";
import type { Circle, CitySite, WorldLayout } from "../../records";
import { siteLocalPoint } from "../sites/railway";
import { bankSamples } from "./bank/bankSamples";
import { findBankEdges } from "./bank/findBankEdges";
import { promenadeKeepouts } from "./promenades/promenadeKeepouts";

const sides = [-1, 1] as const;
/** Metres from a promenade's edge to the middle of its walk. */
const walkMiddleM = 6;

/** Where no tree may grow through a promenade or the end of a bridge. */
export function* riverKeepouts(world: WorldLayout, late: () => boolean): Steps<Circle[]> {
  const taken = [...world.scenery.citySites().flatMap((site) => bridgeEnds(world, site)), ...promenadeKeepouts(world)];
  for (const section of world.sections) {
    for (const { kante, wasserSeite } of yield* findBankEdges(world, section, late)) {
      for (const { x, z, nx, nz } of bankSamples(kante, wasserSeite, 8, () => 0))
        taken.push({ x: x - nx * walkMiddleM, z: z - nz * walkMiddleM, r: 8 });
    }
  }
  return taken;
}

function bridgeEnds({ bridges, route }: WorldLayout, site: CitySite): Circle[] {
  const beside = (alongs: readonly number[], rights: readonly number[], r: number) =>
    sides.flatMap((side) =>
      alongs.flatMap((along) =>
        rights.map((right) => {
          const [x, z] = siteLocalPoint(site, side * along, right);
          return { x, z, r };
        }),
      ),
    );
  switch (site.kind) {
    case "hohenzollern":
      return beside([115, 130, 145, 160], [15, 35], 12);
    case "deutzerBruecke":
      return beside([122, 134], [0], 16);
    case "severin":
      return bridges.spansIn(site.at - 10, site.at + 10).flatMap(([from, to]) =>
        [from - 6, from + 8, to - 8, to + 6].map((d) => {
          const { x, z } = route.pointAt(d);
          return { x, z, r: 17 };
        }),
      );
    default:
      return [];
  }
}
