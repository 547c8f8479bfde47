/** Drawn once at 1920 × 1080; the smaller files are scaled from it. */
export interface Film {
  scenes: readonly Scene[];
  files: readonly { path: string; width: number; kbits: number }[];
}

/** What one sees from one place: each scene fades into the next, and the last one into the first, so that a film has no visible end. */
export interface Scene {
  seconds: number;
  /** For the page that moves along a route. */
  look: string;
}

export const framesPerS = 30;
export const fadeS = 1;

export const films: Readonly<Record<string, Film>> = {
  // Text stands on it: long, quiet scenes, and the riders on the right.
  hero: {
    scenes: [
      { seconds: 6, look: "route=spiegelsee&at=1350&time=morning&weather=sun&turn=24&away=11&up=2.1&aside=9&fov=50&speed=8" },
      { seconds: 6, look: "route=klippenkueste&at=7800&time=evening&weather=sun&turn=-38&away=13&up=4.5&aside=10&fov=52&speed=8" },
    ],
    files: [
      { path: "site/hero.mp4", width: 1280, kbits: 1800 },
      { path: "site/hero-960.mp4", width: 960, kbits: 1000 },
      { path: "site/hero-1920.mp4", width: 1920, kbits: 3400 },
    ],
  },
};
