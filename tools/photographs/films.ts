/** Drawn once at 1920 × 1080; the smaller files are scaled from it. */
export interface Film {
  /** The last scene fades into the first, so that the film has no visible end. */
  loops?: boolean;
  scenes: readonly Scene[];
  files: readonly { path: string; width: number; kbits: number }[];
  /** What stands in the page until the film plays: a moment of one of its scenes. */
  poster?: { path: string; scene: number; atS: number };
}

/**
 * What one sees from one place; it fades into the next. Either `look` tells the page that moves along a route what to
 * show, or it is a ride with its display.
 */
export type Scene = { seconds: number } & ({ look: string } | LapScene);

/** A scene of a lap, from a place on; `lap` names hour, weather and who rides along. */
export interface LapScene {
  lap: string;
  fromM: number;
  /** Power of a sprint that has begun before the scene. */
  watts?: number;
}

export const framesPerS = 30;
export const fadeS = 1;

export const films: Readonly<Record<string, Film>> = {
  // Text stands on it: long, quiet scenes, dark on the left, and the riders on the right. The page shows the first
  // frame until the film plays.
  hero: {
    loops: true,
    scenes: [
      {
        seconds: 6,
        look: "route=falkenjoch-runde&at=7133&ridden=20&time=evening&weather=sun&turn=22..19&away=11..12&up=2..2.8&aside=15&tilt=6.5&fov=52&with=-0.6:2.4:glances&speed=6",
      },
      {
        seconds: 6,
        look: "route=klippenkueste&at=15432&ridden=20&time=dusk&weather=sun&turn=-5..-10&away=12..11&up=1.6&aside=10.8..8.8&tilt=7.5&fov=40&with=1.6:2.3:glances&speed=6",
      },
    ],
    files: [
      { path: "site/hero.mp4", width: 1280, kbits: 1150 },
      { path: "site/hero-960.mp4", width: 960, kbits: 600 },
      { path: "site/hero-1920.mp4", width: 1920, kbits: 2000 },
    ],
  },
  // One ride, from the first stroke at dawn to the card with its time.
  film: {
    scenes: [
      // Through the arch into the rising sun.
      {
        seconds: 4,
        look: "route=weitblick&at=-19&time=morning&weather=sun&turn=17..21&away=7&up=1.3..1.6&aside=6&tilt=7&fov=50&hold=standing&lane=1.7&with=-0.3:3.2:standing&speed=5",
      },
      // A group on the cobbles of a village.
      {
        seconds: 4,
        look: "route=rebenhang&at=5436&ridden=10&time=morning&weather=sun&turn=-151..-144&away=7.5&up=1.3..1.6&aside=9..7&tilt=4&fov=42&lane=1.5&with=0.2:2.9:glances,-2.4:1.5,-2.1:2.9:glances,-4.8:1.3,-5:2.7,-7.4:1.6:glances,-7.1:2.9&speed=5.5",
      },
      // The friend looks round in a hairpin.
      {
        seconds: 4,
        look: "route=falkenjoch-runde&at=17326&ridden=20&time=evening&weather=sun&turn=150..144&away=7&up=1.2&aside=11&tilt=6&fov=48&hold=standing&lane=1.8&with=3.6:2.8:glances&speed=3.2",
      },
      // Over the top of the pass.
      {
        seconds: 4,
        look: "route=falkenjoch-runde&at=24014&ridden=20&time=evening&weather=sun&turn=-28..-24&away=9&up=1.6..2.2&aside=-13&tilt=7&fov=46&lane=1.7&with=2.6:3:glances&speed=5",
      },
      // Down, and into a bend against the sun.
      {
        seconds: 4,
        look: "route=falkenjoch-runde&at=26106&ridden=10&time=evening&weather=sun&turn=-146..-128&away=6.5&up=1.2&aside=5&tilt=5&fov=50&hold=drops&lane=1.8&with=-5.5:2.2:drops&speed=9.5",
      },
      // Small below the red rocks, one in the other's shelter.
      {
        seconds: 3,
        look: "route=rotfels&at=15292&ridden=20&time=evening&weather=sun&turn=42..37&away=20..18&up=1.2..1.6&aside=-10&tilt=9&fov=42&with=2.6:1.3:drops&hold=drops&speed=9",
      },
      // Both look at what swims there, seen from far behind the road.
      {
        seconds: 4,
        look: "route=klippenkueste&at=21430&ridden=10&time=evening&weather=sun&turn=-94&away=34&up=5&aside=-5.5&tilt=3.2&fov=20&with=-1.7:2.4:glances&glances&speed=7",
      },
      // Over the river, away from the cathedral.
      {
        seconds: 4,
        look: "route=domrunde&at=8300&ridden=10&time=dusk&weather=sun&turn=166..162&away=9&up=1.7..2.1&aside=-8&tilt=7&fov=52&with=0.8:2.6&speed=7",
      },
      // Fast and close, past lit shops.
      {
        seconds: 3,
        look: "route=domrunde&at=7745&ridden=10&time=dusk&weather=sun&turn=-120..-110&away=6&up=1.1&aside=8&tilt=6&fov=46&with=-1.9:2.4:drops&hold=drops&speed=11",
      },
      // The sprint, won by a wheel, and its time.
      { seconds: 5, lap: "time=dusk&weather=sun&friend&ghost=9.5", fromM: 16462, watts: 620 },
    ],
    files: [
      { path: "site/film.mp4", width: 1280, kbits: 1150 },
      { path: "site/film-960.mp4", width: 960, kbits: 550 },
    ],
    poster: { path: "site/film.avif", scene: 3, atS: 2 },
  },
};
