import type { RouteId } from "../../src/world/routes/routeList";
import { type Shot, wide } from "./shot";
import { siteShots } from "./siteShots";

/**
 * Low sun, a road that leads into the picture, something near and something far: each from a side of its own, with a moment of its own.
 * Riders are where `routeImagePosition` keeps a cut picture.
 */
const routes = {
  "spiegelsee": "at=13124.6&time=evening&weather=sun&lane=1.8&stands=13130&turn=112&away=12&up=4.2&aside=-4&tilt=4.4&fov=32&with=2.6:1.5:glances",
  "raureif": "at=30476.3&time=dusk&weather=sun&lane=1.8&turn=-50&away=13&up=1.8&aside=11&tilt=8&fov=40&with=2.5:1.6:glances&glances",
  "rebenhang": "at=14930&time=evening&weather=sun&turn=-4&away=17&up=3.4&fov=24&tilt=5&aside=8.5&with=",
  "buchenhoehen": "at=21556.3&time=evening&weather=sun&turn=60&away=18&up=1.6&aside=6.5&tilt=5.8&fov=30&with=4.2:0.2&glances",
  "falkenjoch-runde": "at=29560&ridden=20&time=evening&weather=sun&turn=-104&away=11&up=4&aside=-6.2&tilt=15.5&fov=66&lane=1.6&with=-3.2:1.9:glances,-7:1.4",
  "klippenkueste": "at=15302.5&stands=15292&time=evening&weather=sun&turn=24&away=11&up=4.3&fov=29&aside=15.2&tilt=3.4&with=&glances",
  "rotfels": "at=38566&time=evening&weather=sun&lane=2.2&turn=29&away=9.6&up=2&aside=10.6&tilt=12&fov=44&with=3.3:1.1",
  "weitblick": "at=67104.7&time=evening&weather=sun&turn=22&away=20&up=6.4&aside=3.5&tilt=3.6&fov=26&with=3.5:0",
  "domrunde": "at=8328.4&time=noon&weather=sun&lane=2.6&stands=8336&turn=-170&away=9&up=2&aside=-1&tilt=6&fov=36&with=2.4:1.5:glances",
} satisfies Record<RouteId, string>;

const routeShots = Object.entries(routes).map(([id, look]): [string, Shot] =>
  [id, { file: `illustrations/strecken/${id}.${id === "buchenhoehen" ? "jpg" : "webp"}`, size: wide, look: `route=${id}&${look}` }]);

export const shots: Readonly<Record<string, Shot>> = {
  ...Object.fromEntries(routeShots),
  ...siteShots,
};
