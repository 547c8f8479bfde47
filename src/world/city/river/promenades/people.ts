import type { Tier } from "../../../quality/tiers";
import { clothesTint, type InstancePlacement, onlyNear, placedInstances } from "../../placements";
import type { CityExtrasContext } from "../../records";

/** Share of a fine day's crowd that is shown, by graphics quality. */
export const crowdDensity: Readonly<Record<Tier, number>> = { low: 0.4, medium: 0.7, high: 1, ultra: 1 };

/** Adds people of one shape as one mesh, each in clothes of their own. */
export function addPeople(
  { kit, group, disposables }: Pick<CityExtrasContext, "kit" | "group" | "disposables">,
  shape: "person" | "sitter",
  people: readonly InstancePlacement[],
  name: string,
): void {
  if (people.length === 0) return;
  const mesh = placedInstances(kit[shape], kit.tint, people, name, clothesTint);
  mesh.castShadow = true;
  mesh.userData.sight = null;
  group.add(onlyNear(mesh));
  const isShown = () => group.visible && group.parent !== null;
  disposables.push(mesh, { dispose: kit.near.add(shape, mesh, people, [0, 0, 0], isShown) });
}

/** Takes at most `most` things from a list, evenly spread over all of it. */
export function thinOut<T>(list: readonly T[], most: number): T[] {
  if (list.length <= most) return [...list];
  return Array.from({ length: most }, (_, k) => list[Math.floor((k * list.length) / most)]);
}
