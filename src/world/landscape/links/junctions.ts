import type { Junction, JunctionLink, RouteFork, RoutePath } from "../../records";
import { joinLapRoute, lapPieceList } from "../../routes/laps";
import { RoutePath as Path } from "../../routes/routePath";
import type { LinkCandidate } from "./linkLine";

/** Makes the junction `id` of a link that was found, with its road and the whole lap over it. */
export function makeJunction(
  main: RoutePath,
  id: number,
  found: LinkCandidate,
): { junction: Junction; link: JunctionLink; forks: RouteFork[] } {
  const { kind, k, j, side, sideB, xs, zs, alts, exitQ, joinQ, exit, join } = found;
  const { ds } = main;
  const road = new Path({ id: `${main.id}-v${id + 1}`, loop: false, ds, xs, zs, alts });
  const ends = { id, atM: k * ds, joinM: j * ds, linkM: (xs.length - 1) * ds };
  const route = joinLapRoute(`${main.id}-k${id + 1}`, main, lapPieceList(main, [ends]), () => road);
  return {
    junction: { ...ends, kind, climbM: road.ascentM, side, route },
    link: { junction: id, route: road, exitM: exitQ * ds + 10, joinFromM: joinQ * ds - 10 },
    forks: [
      { junction: id, a: exit[0], b: exit[1], side, kind: "exit" },
      { junction: id, a: join[0], b: join[1], side: sideB, kind: "join" },
    ],
  };
}
