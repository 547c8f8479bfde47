import type { Size } from "../../tests/tools/pictures";
import type { Shot } from "./shot";
import { siteShots } from "./siteShots";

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

export const shots: Readonly<Record<string, Shot>> = {
  ...Object.fromEntries(routeShots),
  ...siteShots,
};
