import type { Circle, Span, WorldLayout } from "../../../records";
import { besideRoute } from "../../../routes/besideRoute";
import { isCologne } from "../../sites/cologne";
import { landingSquare } from "../../sites/riverSteps";
import { squareBeyondM, stepsFrom, stepsTo } from "./planRiverSteps";

/** A row of circles along a strip beside the road. `lateralM` is positive to the right. */
function over({ route }: Pick<WorldLayout, "route">, [from, to]: Span, lateralM: number, r: number): Circle[] {
  const count = Math.ceil((to - from) / r);
  return Array.from({ length: count + 1 }, (_, k) => {
    const { x, z } = besideRoute(route, from + ((to - from) * k) / count, lateralM);
    return { x, z, r };
  });
}

/** Areas in which nothing may grow: the squares by the river, and the steps. */
export function promenadeKeepouts(world: WorldLayout): Circle[] {
  if (!isCologne(world)) return [];
  return [
    ...over(world, [landingSquare.from, landingSquare.to], 49, 18),
    ...over(world, [stepsFrom - squareBeyondM, stepsTo + squareBeyondM], -49, 18),
    ...over(world, [stepsFrom, stepsTo], -73, 12),
  ];
}
