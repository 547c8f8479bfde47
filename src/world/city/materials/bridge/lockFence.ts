import { lerp, smoothStep } from "../../../../core/easing";
import { clamp } from "../../../../core/numbers";
import { pickByWeight, seededRandom } from "../../../../core/random";
import type { Steps } from "../../../../core/steps";
import { Painting } from "../../../files/bakes/painting";
import { tileNoise } from "../../../files/bakes/tileNoise";

type Rgb = readonly [red: number, green: number, blue: number];

/**
 * Colours of padlocks, and how many of a hundred have each. Most are brass or steel: evenly mixed, they would look like
 * confetti.
 */
const lockColours: readonly { colour: Rgb; share: number }[] = [
  { colour: [182, 140, 70], share: 36 },
  { colour: [168, 172, 178], share: 24 },
  { colour: [200, 204, 210], share: 14 },
  { colour: [232, 182, 52], share: 6 },
  { colour: [214, 48, 40], share: 7 },
  { colour: [62, 110, 196], share: 4 },
  { colour: [226, 104, 168], share: 3 },
  { colour: [60, 164, 92], share: 2 },
  { colour: [240, 136, 44], share: 2 },
  { colour: [120, 70, 150], share: 2 },
];
const wireColour: Rgb = [122, 126, 128];
const shackleColour: Rgb = [176, 178, 180];
const rust: Rgb = [116, 70, 42];
/** Colour of the gaps in the fence. These are transparent, but their colour runs into the edges of everything else. */
const gapColour: Rgb = [84, 76, 68];

const fenceM = { wide: 4, high: 2 };
/** Width and height of the wire's diamonds, in metres. */
const meshM = fenceM.wide / 64;
/** Number of padlocks. They are somewhat larger than life: from the saddle, real ones would look like gravel. */
const locks = 3400;

interface Lock {
  /** The middle of its body, metres from the fence's top left. */
  x: number;
  y: number;
  halfWide: number;
  halfHigh: number;
  turn: number;
  colour: Rgb;
  /** How old it looks, 0 to 1. */
  wear: number;
}

/** Hangs up all padlocks. Later ones hide those that hung there before. */
function hangLocks(): Lock[] {
  const random = seededRandom(4711);
  const hung: Lock[] = [];
  while (hung.length < locks) {
    const [x, y] = [random() * fenceM.wide, 0.1 + random() * 1.75];
    // People hang theirs where others do, at the height of their hands.
    const crowd = tileNoise(x * 2.25, y * 2, 9, 0, 31) * 0.75 + tileNoise(x * 6, y * 6, 24, 0, 32) * 0.45;
    const reach = smoothStep(0, 0.3, y) * (1 - smoothStep(1.6, 1.9, y));
    if (random() > smoothStep(0.28, 0.62, crowd * (0.45 + 0.75 * reach))) continue;
    const size = 0.022 + 0.016 * random() ** 2;
    hung.push({
      x,
      y,
      halfWide: size,
      halfHigh: size * (0.75 + 0.4 * random()),
      turn: (random() + random() - 1) * 0.6,
      colour: pickByWeight(lockColours, ({ share }) => share, random)!.colour,
      wear: random(),
    });
  }
  return hung;
}

/** Gives a number for each point of a part, counted in metres from the part's middle. */
type FencePart = (x: number, y: number) => number;

/**
 * A picture that is painted from back to front. What reaches beyond its left or right edge goes on at the other one.
 */
class FencePicture {
  readonly #colours: Float32Array;
  readonly #cover: Float32Array;

  constructor(
    readonly width: number,
    readonly height: number,
  ) {
    this.#colours = new Float32Array(3 * width * height).map((_, i) => gapColour[i % 3]);
    this.#cover = new Float32Array(width * height);
  }

  /** Covers the points up to `reachM` away with a colour, each in a brightness of its own. */
  paint(xM: number, yM: number, reachM: number, colour: Rgb, cover: FencePart, brightness: FencePart): void {
    this.#each(xM, yM, reachM, cover, (at, share, x, y) => {
      const tone = brightness(x, y);
      this.#cover[at] = Math.max(this.#cover[at], share);
      for (let i = 0; i < 3; i++) this.#colours[3 * at + i] = lerp(this.#colours[3 * at + i], colour[i] * tone, share);
    });
  }

  /** Darkens what is there already. */
  shade(xM: number, yM: number, reachM: number, cover: FencePart): void {
    this.#each(xM, yM, reachM, cover, (at, share) => {
      for (let i = 0; i < 3; i++) this.#colours[3 * at + i] *= 1 - share;
    });
  }

  bytes(): Uint8Array {
    return Uint8Array.from({ length: 4 * this.#cover.length }, (_, i) => {
      const at = i >> 2;
      return clamp(i % 4 === 3 ? 255 * this.#cover[at] : this.#colours[3 * at + (i % 4)], 0, 255);
    });
  }

  #each(
    xM: number,
    yM: number,
    reachM: number,
    cover: FencePart,
    change: (at: number, share: number, x: number, y: number) => void,
  ): void {
    const perM = this.width / fenceM.wide;
    const rowsPerM = this.height / fenceM.high;
    const [top, bottom] = [yM - reachM, yM + reachM].map((edgeM) =>
      clamp(Math.round(edgeM * rowsPerM), 0, this.height),
    );
    for (let row = top; row < bottom; row++) {
      for (let column = Math.floor((xM - reachM) * perM); column < (xM + reachM) * perM; column++) {
        const [x, y] = [(column + 0.5) / perM - xM, (row + 0.5) / rowsPerM - yM];
        const share = cover(x, y);
        if (share > 0) change(row * this.width + ((column + this.width) % this.width), share, x, y);
      }
    }
  }
}

export const lockFencePx = [512, 256] as const;
export const lockFence = new Painting("fence", () => paintLockFence(...lockFencePx));

/**
 * Paints a fence that couples hang padlocks on, 4 m long and 2 m high: red, green, blue and alpha from its top row
 * down. The picture repeats along the fence.
 */
export function* paintLockFence(width: number, height: number): Steps<Uint8Array> {
  const picture = new FencePicture(width, height);
  const pixelM = fenceM.wide / width;
  const coverOf = (distanceM: number) => clamp(0.5 - distanceM / pixelM, 0, 1);
  const toWire = (across: number) => (Math.abs(across / meshM - Math.round(across / meshM)) * meshM) / Math.SQRT2;
  const isFrame = (y: number) => Math.abs(y) > fenceM.high / 2 - 0.03;
  picture.paint(
    fenceM.wide / 2,
    fenceM.high / 2,
    fenceM.wide / 2,
    wireColour,
    (x, y) => (isFrame(y) ? 1 : coverOf(Math.min(toWire(x + y), toWire(x - y)) - 0.6 * pixelM)),
    (x, y) => (isFrame(y) ? 0.85 : toWire(x + y) < toWire(x - y) ? 1 : 0.8),
  );
  for (const lock of hangLocks()) {
    paintLock(picture, lock, coverOf);
    yield;
  }
  return picture.bytes();
}

function paintLock(
  picture: FencePicture,
  { x, y, halfWide, halfHigh, turn, colour, wear }: Lock,
  coverOf: (distanceM: number) => number,
): void {
  const [cos, sin] = [Math.cos(turn), Math.sin(turn)];
  const across = (px: number, py: number) => cos * px + sin * py;
  const down = (px: number, py: number) => cos * py - sin * px;
  const corner = 0.35 * halfWide;
  const toBody = (px: number, py: number) => {
    const [qx, qy] = [Math.abs(across(px, py)) - halfWide + corner, Math.abs(down(px, py)) - halfHigh + corner];
    return Math.hypot(Math.max(0, qx), Math.max(0, qy)) + Math.min(0, Math.max(qx, qy)) - corner;
  };
  const toShackle = (px: number, py: number) => {
    const below = down(px, py);
    return below > 0
      ? Infinity
      : Math.abs(Math.hypot(across(px, py), Math.min(0, below + 1.5 * halfHigh)) - 0.62 * halfWide) - 0.17 * halfWide;
  };
  const bodyM = Math.hypot(halfWide, halfHigh) + 0.004;

  picture.shade(x + 0.006, y + 0.009, bodyM + 0.01, (px, py) => 0.6 * (1 - smoothStep(-0.004, 0.012, toBody(px, py))));
  picture.paint(
    x,
    y,
    1.6 * halfHigh + halfWide,
    shackleColour,
    (px, py) => coverOf(toShackle(px, py)),
    (px, py) => (across(px, py) < 0 ? 1.1 : 0.75),
  );
  const rusty = 0.5 * smoothStep(0.75, 1, wear);
  const worn: Rgb = [lerp(colour[0], rust[0], rusty), lerp(colour[1], rust[1], rusty), lerp(colour[2], rust[2], rusty)];
  picture.paint(
    x,
    y,
    bodyM,
    worn,
    (px, py) => coverOf(toBody(px, py)),
    (px, py) => {
      // Light comes from the upper left; names are scratched into the middle.
      const [lx, ly] = [across(px, py) / halfWide, down(px, py) / halfHigh];
      const isWritten = Math.abs(lx) < 0.6 && Math.abs(Math.abs(ly) - 0.3) < 0.12;
      const edge = smoothStep(-0.3 * corner, 0, toBody(px, py));
      return (1.12 - 0.4 * wear) * (1 - 0.2 * lx - 0.24 * ly) * (isWritten ? 0.72 : 1) * (1 - 0.35 * edge);
    },
  );
}
