import type { RouteId } from "../../src/world/routes/routeList";
import { type Shot, wide } from "./shot";
import { siteShots } from "./siteShots";

/**
 * Low sun, a road that leads into the picture, something near and something far: each from a side of its own, with a moment of its own.
 * Riders are where `routeImagePosition` keeps a cut picture.
 */
const routes = {
  "spiegelsee": "at=26573.1&time=noon&weather=sun&stands=26575&turn=54.3&away=24&up=7.4&aside=3&tilt=4.2&fov=29&with=2.6:0.2",
  "raureif": "at=30476.3&time=dusk&weather=sun&turn=-50&away=15&up=1.8&aside=10&tilt=8&fov=42&with=&glances",
  "rebenhang": "at=14915&time=evening&weather=sun&turn=-8&away=33&up=5&fov=18.2&tilt=5.3&aside=7.2&with=",
  "buchenhoehen": "at=21556.3&time=evening&weather=sun&turn=60&away=18&up=1.6&aside=6.5&tilt=5.8&fov=30&with=4.2:0.2&glances",
  "falkenjoch-runde": "at=29560&ridden=20&time=evening&weather=sun&turn=-106&away=11&up=4&aside=-6.2&tilt=15.5&fov=66&lane=1.6&with=-3.2:1.9:glances,-7:1.4",
  "klippenkueste": "at=15556&time=noon&weather=sun&turn=-17&away=25&up=2.8&aside=2.5&tilt=7.5&fov=27&with=&glances",
  "rotfels": "at=38560&time=evening&weather=sun&turn=29&away=12.5&up=2.3&aside=11.6&tilt=13.2&fov=44&with=",
  "weitblick": "at=67104.7&time=evening&weather=sun&turn=22&away=20&up=6.4&aside=3.5&tilt=3.6&fov=26&with=3.5:0",
  "domrunde": "at=8649.7&stands=8656.7&time=noon&weather=sun&lane=0.4&turn=-117&away=10&up=1.45&aside=-3.3&tilt=4.5&fov=30&with=3.1:0.3:glances",
} satisfies Record<RouteId, string>;

const routeShots = Object.entries(routes).map(([id, look]): [string, Shot] =>
  [id, { file: `illustrations/strecken/${id}.${id === "buchenhoehen" ? "jpg" : "webp"}`, size: wide, look: `route=${id}&${look}` }]);

export const shots: Readonly<Record<string, Shot>> = {
  ...Object.fromEntries(routeShots),
  ...siteShots,
};
