import type { Circle, WorldLayout } from "../../records";

/** Metres from the cable car's east station, which stands at its site, to the other one and to the pylon. */
export const cableM = 380;
export const cablePylonM = 80;

/** Where the pylon and the station beyond the river stand. */
export function cableKeepouts({ scenery }: WorldLayout): Circle[] {
  return scenery
    .citySites()
    .filter(({ kind }) => kind === "seilbahn")
    .flatMap(({ x, z, angle }) =>
      [
        [cablePylonM, 14],
        [cableM, 18],
      ].map(([backM, r]) => ({ x: x - Math.cos(angle) * backM, z: z - Math.sin(angle) * backM, r })),
    );
}
