/** Drawn once at 1920 × 1080; the smaller files are scaled from it. */
export interface Film {
  /** The last scene fades into the first, so that the film has no visible end. */
  loops?: boolean;
  scenes: readonly Scene[];
  files: readonly { path: string; width: number; kbits: number }[];
}

/** What one sees from one place; it fades into the next. Either `look` tells the page that moves along a route what to show, or it is a ride with its display, from a place of its lap on, and `lap` names hour and weather. */
export type Scene = { seconds: number } & ({ look: string } | { lap: string; fromM: number });

export const framesPerS = 30;
export const fadeS = 1;

export const films: Readonly<Record<string, Film>> = {
  // Text stands on it: long, quiet scenes, dark on the left, and the riders on the right. The page shows the first frame until the film plays.
  hero: {
    loops: true,
    scenes: [
      { seconds: 6, look: "route=falkenjoch-runde&at=6470&ridden=20&time=morning&weather=sun&turn=22..19&away=11..12&up=2..2.8&aside=15&tilt=5&fov=52&with=1.6:0.2&glances&speed=7" },
      { seconds: 6, look: "route=klippenkueste&at=15462&ridden=20&time=dusk&weather=sun&turn=-36..-32&away=13&up=3..2.4&aside=18&tilt=5&fov=50&with=-0.9:0&speed=7" },
    ],
    files: [
      { path: "site/hero.mp4", width: 1280, kbits: 1800 },
      { path: "site/hero-960.mp4", width: 960, kbits: 1000 },
      { path: "site/hero-1920.mp4", width: 1920, kbits: 3400 },
    ],
  },
};
