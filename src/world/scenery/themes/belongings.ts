import { type HousePlot, placeBeside } from "../placement/housePlot";
import { layFlat } from "../placement/layFlat";
import type { SectionPlacer } from "../placement/sectionPlacer";

/** Something small that belongs to something big, seen from there: along its x axis and to its front. */
export interface Belonging {
  name: string | undefined;
  right: number;
  ahead: number;
  yaw: number;
  roomM: number;
  /** Least distance from the middle of any road. */
  roadM: number;
  aboveM?: number;
}

/**
 * Puts up something big with those of its belongings that have room beside it. Their room is looked for first: later,
 * the big thing has taken the ground around it.
 */
export function putWithBelongings(
  placer: SectionPlacer,
  main: Pick<HousePlot, "x" | "z" | "yaw">,
  belongings: readonly Belonging[],
  putMain: () => boolean,
): boolean {
  const free = belongings.filter(({ right, ahead, roomM, roadM }) =>
    placer.ground.isFree(...placeBeside(main, right, ahead), roomM, roadM),
  );
  if (!putMain()) return false;
  for (const { name, right, ahead, yaw, aboveM = -0.05 } of free)
    if (name) layFlat(placer, name, ...placeBeside(main, right, ahead), yaw, 1, aboveM);
  return true;
}
