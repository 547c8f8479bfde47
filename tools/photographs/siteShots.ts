import type { Size } from "../../tests/tools/pictures";
import { type Shot, wide } from "./shot";

const tall: Size = { width: 800, height: 1000 };

/** Where the landing page's film begins: a second into the first scene of films.ts, which is faded in at the end. */
const heroPlace = "route=falkenjoch-runde&at=7139.2&ridden=20&time=evening&weather=sun&with=-0.6:2.4:glances&speed=6";

/** Pictures of the worlds for the landing page and for the program's own screens. */
export const siteShots: Readonly<Record<string, Shot>> = {
  // As wide as the film, and from the film's first place, so that nobody sees how the film takes over from the picture.
  hero: {
    file: "site/hero.avif",
    size: { width: 1600, height: 900 },
    middleWidth: 1200,
    quality: 42,
    look: `${heroPlace}&turn=21.3&away=11.2&up=2.2&aside=15&tilt=6.5&fov=52`,
  },
  share: {
    file: "site/share.jpg",
    size: { width: 1200, height: 630 },
    look: `${heroPlace}&turn=24&away=9.5&up=1.8&aside=12&tilt=6&fov=44`,
  },
  canyon: {
    file: "site/canyon.avif",
    size: tall,
    smallWidth: 480,
    look: "route=rotfels&at=28010&time=evening&weather=sun&turn=40&away=11&up=3&aside=7&tilt=9&fov=54&with=",
  },
  snow: {
    file: "site/snow.avif",
    size: tall,
    smallWidth: 480,
    look: "route=raureif&at=30440&ridden=20&time=evening&weather=sun&turn=-32&away=11&up=1.8&aside=-6&tilt=9&fov=54&with=",
  },
  coast: {
    file: "site/coast.avif",
    size: tall,
    smallWidth: 480,
    look: "route=klippenkueste&at=8480&time=noon&weather=sun&lane=1.7&turn=-129&away=9.5&up=3.6&aside=1&tilt=5&fov=48&with=&glances",
  },
  village: {
    file: "site/village.avif",
    size: { width: 960, height: 540 },
    smallWidth: 640,
    look: "route=rebenhang&at=5405&time=evening&weather=sun&turn=-10&away=9&up=1.7&aside=-15&tilt=6&fov=52&with=&glances",
  },
  group: {
    file: "site/group.avif",
    size: { width: 1280, height: 720 },
    smallWidth: 640,
    look: "route=weitblick&at=77214&time=evening&weather=sun&turn=208&away=10.5&up=1.8&aside=4.5&tilt=3.4&fov=26&with=0.15:2.5:glances,-2.9:1,-2.6:2.4:glances,-5.8:1.3,-5.4:2.6:glances,-8.6:1,-8.3:2.3:glances",
  },
  // The page ends with it; words stand on its left.
  evening: {
    file: "site/evening.avif",
    size: { width: 1600, height: 900 },
    smallWidth: 640,
    look: "route=spiegelsee&at=13130&time=dusk&weather=sun&lane=1.7&turn=45&away=8&up=1.7&aside=3&tilt=7&fov=50&with=",
  },
  // Words stand on the left of these.
  mitfahren: {
    file: "illustrations/home/mitfahren.webp",
    size: wide,
    look: "route=domrunde&at=8389&time=dusk&weather=sun&lane=2&turn=-146&away=9.8&up=1.4&aside=13&tilt=3.2&fov=32&with=1.6:1.4:glances,-1.4:3,-2.9:1.2",
  },
  gruppenfahrten: {
    file: "illustrations/home/gruppenfahrten.webp",
    size: wide,
    look: "route=buchenhoehen&at=12050&time=evening&weather=sun&turn=145&away=8.4&up=1.7&aside=13&tilt=4.6&fov=31&with=0.5:2.4:glances,-2.4:0.9,-2.2:2.2:glances,-4.4:1.5",
  },
  radwelt: {
    file: "screens/radwelt.jpg",
    size: { width: 1600, height: 900 },
    look: "route=rotfels&at=16390&time=evening&weather=sun&lane=2&turn=-50&away=9&up=1.5&aside=11&tilt=6.2&fov=42&with=3.15:1:glances",
  },
};
