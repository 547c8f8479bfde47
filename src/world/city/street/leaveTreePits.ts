import { plazaPits } from "../churches/plaza/plazaPlaces";
import type { InstancePlacement } from "../placements";
import { plazaFrame } from "../sites/plaza";
import { isInPit, pitM } from "../sites/treePits";
import { openFloorAt } from "./floorAt";
import type { Spot, StreetLifeContext, TreePit } from "./streetLifeContext";
import { personM } from "./streetPeople";

const feetM = 0.2;
/** Distance up to which people belong to the same group. */
const groupM = 1.3;
const elbowsM = 0.35;
const stepsM = [0.4, 0.8, 1.2, 1.6, 2, 2.4, 2.8, 3.2].flatMap((step) => [step, -step]);

/**
 * Moves people out of the earth around trees: they go along the pavement until they are beside it, together with those
 * they talk to.
 */
export function leaveTreePits(ctx: StreetLifeContext): void {
  const { w, pits, out, busy } = ctx;
  const square = plazaFrame(w);
  if (square)
    for (const spot of plazaPits(w, square))
      pits.push({
        ...spot,
        dx: square.ux,
        dz: square.uz,
        sizeM: pitM.square,
        floorAt: (beside) => openFloorAt(ctx, beside),
      });
  const people = [...new Set([...out.chunks.list, ...busy.chunks.list])].flatMap(({ stand, coat, chat }) => [
    ...stand,
    ...coat,
    ...chat,
  ]);
  for (const pit of pits) {
    for (const person of people)
      if (isInPit(pit, person, feetM))
        leave(
          ctx,
          pit,
          people.filter(({ x, z }) => Math.hypot(x - person.x, z - person.z) < groupM),
        );
  }
}

function leave({ pits, taken }: StreetLifeContext, pit: TreePit, group: readonly InstancePlacement[]): void {
  for (const person of group) taken.leave(person);
  const moved = ({ x, z }: Spot, by: number): Spot => ({ x: x + pit.dx * by, z: z + pit.dz * by });
  const by =
    stepsM.find((step) =>
      group.every((person) => {
        const spot = moved(person, step);
        return pits.every((other) => !isInPit(other, spot, feetM)) && taken.hasRoom(spot, elbowsM);
      }),
    ) ?? 0;
  for (const person of group) {
    if (by !== 0) Object.assign(person, moved(person, by), { y: pit.floorAt(moved(person, by), by) });
    taken.take(person, 0, personM);
  }
}
