import type { Picture } from "../../../tests/tools/pictures";
import { picture } from "../view/preview/world.pictures";

/**
 * Metres along the route at which one sees what the city is known by: its first street, the old town, the cathedral,
 * the banks and the far side of the river.
 */
const places = [60, 450, 720, 1050, 1180, 2500, 5300, 7700, 7950, 8226, 8600, 9250, 14_650, 16_240];
const looks: Record<string, string> = {
  high: "graphics=high&time=noon",
  low: "graphics=low&time=noon",
  night: "graphics=high&time=night",
};
/** Cameras that also show backs and roofs, and bridges from below. */
const cameras = ["side", "tv"];

const view = (name: string, query: string): Picture => ({
  ...picture(`world-domrunde-${name}`, `route=domrunde&weather=sun&frames=40&${query}`),
  sizes: [{ width: 960, height: 540 }],
});

export default places.flatMap((at) => [
  ...Object.entries(looks).map(([name, look]) => view(`${at}-${name}`, `at=${at}&${look}`)),
  ...cameras.map((camera) => view(`${at}-${camera}`, `at=${at}&graphics=high&time=noon&view=${camera}`)),
]);
