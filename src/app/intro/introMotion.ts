/** Moment at which the stage has grown to its full size: the ring appears and the sound's bass note begins. */
export const hitMs = 1120;
export const leaveAfterMs = 2940;

export interface Motion {
  delay: number;
  duration: number;
  frames: Keyframe[];
  easing?: string;
}

const still = { opacity: 1, transform: "none" };
const from = (transform: string): Keyframe[] => [{ opacity: 0, transform }, still];
const streak = (delay: number): Motion => ({
  delay,
  duration: 610,
  easing: "cubic-bezier(.5,0,.2,1)",
  frames: [
    { opacity: 0, transform: "translateX(-120%)" },
    { opacity: 0.4, offset: 0.25 },
    { opacity: 0, transform: "translateX(120vw)" },
  ],
});

/** Points along the road in the logo, as shares of the stage's side. A light runs along them. */
const road = [
  [0.29, 0.66],
  [0.43, 0.625],
  [0.6, 0.56],
  [0.645, 0.54],
  [0.6, 0.515],
  [0.525, 0.501],
];

/** Animation of each part of the intro, by the class of its element. */
export function introMotion(stagePx: number): Record<string, Motion> {
  return {
    left: { delay: 140, duration: 940, frames: from("translate(-56px, 16px) rotate(-7deg)") },
    right: { delay: 190, duration: 890, frames: from("translate(56px, 16px) rotate(7deg)") },
    road: { delay: 660, duration: 500, frames: from("translateY(16px)") },
    wordmark: { delay: 1080, duration: 380, frames: from("translateY(12px)") },
    logo: { delay: 1470, duration: 100, frames: [{ opacity: 0 }, { opacity: 1 }] },
    "tni-title": { delay: 1580, duration: 500, frames: from("translateY(12px)") },
    "tni-stage": { delay: 0, duration: hitMs, frames: [{ transform: "scale(0.94)" }, { transform: "scale(1)" }] },
    "tni-ambient": { delay: 200, duration: 2100, frames: [{ opacity: 0 }, { opacity: 0.8 }, { opacity: 0 }] },
    "tni-streak": streak(30),
    second: streak(120),
    "tni-ring": {
      delay: hitMs,
      duration: 540,
      frames: [
        { opacity: 0, transform: "translate(-50%, -50%) scale(0.45)" },
        { opacity: 0.15, offset: 0.12 },
        { opacity: 0, transform: "translate(-50%, -50%) scale(1.6)" },
      ],
    },
    "tni-sweep-band": {
      delay: 1460,
      duration: 570,
      easing: "ease-in-out",
      frames: [
        { opacity: 0, transform: "translateX(0)" },
        { opacity: 0.8, offset: 0.15 },
        { opacity: 0, transform: "translateX(850%)" },
      ],
    },
    "tni-road-dot": {
      delay: 750,
      duration: 650,
      easing: "ease-in-out",
      frames: road.map(([x, y], i) => ({
        opacity: i === 0 || i === road.length - 1 ? 0 : 0.85,
        transform: `translate(${x * stagePx}px, ${y * stagePx}px) translate(-50%, -50%)`,
      })),
    },
  };
}
