import type { Size } from "../../tests/tools/pictures";

/** One photograph of a world: which file below assets/ it is for, and where it is taken. */
export interface Shot {
  file: string;
  size: Size;
  /** How wide the second copy beside it is, "-small" by name. */
  smallWidth?: number;
  /** For the page that moves along a route: place, hour, weather and camera. */
  look: string;
}

const wide: Size = { width: 1200, height: 525 };

/** Low sun, a road that leads into the picture, something near and something far: each from a side of its own, with a moment of its own. */
const routes: Record<string, string> = {
  "spiegelsee": "at=1330&time=morning&weather=sun&turn=38&away=8.5&up=1.5&aside=-17&tilt=4&fov=38&with=0.6:0&glances",
  "raureif": "at=30405&time=dusk&weather=sun&turn=8&away=10&up=1.8&aside=20&tilt=3&fov=44&with=3.2:0.2,34:1",
  "rebenhang": "at=15080&time=morning&weather=sun&turn=-15&away=12&up=3&aside=12&tilt=4&fov=46&with=9:1",
  "buchenhoehen": "at=8168&time=morning&weather=sun&turn=-154&away=8&up=1.4&aside=9&tilt=4&fov=44&with=0.7:-0.1&glances",
  "falkenjoch-runde": "at=24003&time=evening&weather=sun&turn=150&away=13&up=2.4&aside=-6&tilt=5&fov=54&with=3:0",
  "klippenkueste": "at=15540&time=evening&weather=sun&turn=-42&away=11&up=2.4&aside=-18&fov=42&with=1:-0.1,30:0.9",
  "rotfels": "at=31080&time=evening&weather=sun&turn=-20&away=12&up=1.6&aside=16&tilt=4&fov=46&with=7:1",
  "weitblick": "at=75960&time=evening&weather=sun&turn=10&away=12&up=3.4&aside=-17&tilt=8&fov=51&with=2.4:0.4&glances",
  "domrunde": "at=8345&time=dusk&weather=sun&turn=165&away=9&up=1.7&aside=-8&tilt=7&fov=52&with=0.8:-0.1&glances",
};

const routeShots = Object.entries(routes).map(([id, look]): [string, Shot] =>
  [id, { file: `illustrations/strecken/${id}.${id === "buchenhoehen" ? "jpg" : "webp"}`, size: wide, look: `route=${id}&${look}` }]);

const tall: Size = { width: 800, height: 1000 };

export const shots: Readonly<Record<string, Shot>> = {
  ...Object.fromEntries(routeShots),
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
