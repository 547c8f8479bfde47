import type { Size } from "../../tests/tools/pictures";
import type { Shot } from "./shot";

const wide: Size = { width: 1200, height: 525 };
const tall: Size = { width: 800, height: 1000 };

/** Pictures of the worlds for the landing page and for the program's own screens. */
export const siteShots: Readonly<Record<string, Shot>> = {
  // The first thing that the landing page's film shows: the film takes over from it.
  "hero": {
    file: "site/hero.avif", size: { width: 1640, height: 792 }, middleWidth: 1200,
    look: "route=falkenjoch-runde&at=6425&time=morning&weather=sun&turn=22&away=11&up=2&aside=15&tilt=5&fov=52&with=1.6:0.2&glances&speed=7",
  },
  "hero-tall": {
    file: "site/hero-tall.avif", size: { width: 780, height: 1300 },
    look: "route=falkenjoch-runde&at=6425&time=morning&weather=sun&turn=20&away=11&up=2&aside=5&tilt=10&fov=64&with=1.6:0.2&glances&speed=7",
  },
  "share": {
    file: "site/share.jpg", size: { width: 1200, height: 630 },
    look: "route=falkenjoch-runde&at=6425&time=morning&weather=sun&turn=24&away=10&up=1.8&aside=11&tilt=5&fov=46&with=1.6:0.2&glances&speed=7",
  },
  "mitfahren": {
    file: "illustrations/home/mitfahren.webp", size: wide,
    look: "route=spiegelsee&at=1335&time=morning&weather=sun&turn=60&away=9&up=1.5&aside=-12&tilt=4&fov=38&with=1.9:0.5&glances",
  },
  "gruppenfahrten": {
    file: "illustrations/home/gruppenfahrten.webp", size: wide,
    look: "route=klippenkueste&at=7800&time=evening&weather=sun&turn=-38&away=13&up=4.5&aside=10&fov=52&with=2:0.2,5:1,7:0",
  },
  "canyon": {
    file: "site/canyon.avif", size: tall, smallWidth: 480,
    look: "route=rotfels&at=31080&time=evening&weather=sun&turn=-20&away=12&up=1.6&aside=6&tilt=8&fov=54&with=7:1",
  },
  "coast": {
    file: "site/coast.avif", size: tall, smallWidth: 480,
    look: "route=klippenkueste&at=15540&time=evening&weather=sun&turn=-36&away=12&up=2.4&aside=-7&tilt=6&fov=54&with=1:-0.1,30:0.9",
  },
};
