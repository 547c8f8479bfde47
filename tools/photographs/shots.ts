import type { RouteId } from "../../src/world/routes/routeList";
import { type Shot, wide } from "./shot";
import { siteShots } from "./siteShots";

/**
 * Mostly low sun, a road that leads into the picture, something near and something far: each from a side of its own,
 * with a moment of its own. Riders are where `routeImagePosition` keeps a cut picture.
 */
const routes = {
  spiegelsee:
    "at=26563&ridden=10&time=evening&weather=sun&lane=1.8&turn=64&away=22&up=5&aside=-3.5&tilt=3.5&fov=18.5&with=2.6:1.6:glances",
  raureif:
    "at=30508.5&time=dusk&weather=sun&lane=1.8&turn=-25&away=12&up=2.2&aside=15.5&tilt=9.7&fov=40&with=1.8:0.4:glances",
  rebenhang:
    "at=15200&ridden=20&time=evening&weather=sun&lane=1.8&turn=-53&away=12&up=2.4&fov=32&tilt=6.5&aside=2&with=2.6:1.6:glances",
  buchenhoehen:
    "at=21256&time=evening&weather=sun&lane=1.8&turn=-152.5&away=12&up=2&aside=5&tilt=5.5&fov=32&with=2.6:1.6:glances",
  "falkenjoch-runde":
    "at=29560&ridden=20&time=evening&weather=sun&turn=-104&away=11&up=4&aside=-6.2&tilt=15.5&fov=66&lane=1.6&with=-3.2:1.9:glances,-7:1.4",
  klippenkueste:
    "at=8456&time=noon&weather=sun&lane=1.6&turn=-165&away=10&up=3.4&aside=-18&tilt=-0.5&fov=38&with=1.9:0.35:glances",
  rotfels:
    "at=17327&ridden=10&time=evening&weather=sun&lane=2&turn=150&away=9.7&up=1.7&aside=-3.5&tilt=7&fov=37&with=3.15:1:glances",
  weitblick:
    "at=13288&ridden=10&time=morning&weather=sun&lane=1.8&turn=-90&away=18&up=2.7&aside=1&tilt=3.9&fov=20.5&with=2.6:1.6:glances",
  domrunde:
    "at=8340&time=evening&weather=sun&lane=2.8&turn=172&away=10.5&up=1.9&aside=-4&tilt=5.5&fov=36.5&with=2:0.9:glances",
} satisfies Record<RouteId, string>;

const routeShots = Object.entries(routes).map(([id, look]): [string, Shot] => [
  id,
  {
    file: `illustrations/strecken/${id}.${id === "buchenhoehen" ? "jpg" : "webp"}`,
    size: wide,
    look: `route=${id}&${look}`,
  },
]);

export const shots: Readonly<Record<string, Shot>> = {
  ...Object.fromEntries(routeShots),
  ...siteShots,
};
