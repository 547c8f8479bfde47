import { lerp, smoothStep } from "../../../src/core/easing";
import { fract } from "../../../src/core/numbers";
import { masonryPieces } from "../../../src/world/shaders/masonry";
import { chance } from "../kit/chance";
import { Field } from "../kit/field";
import { photographed } from "../kit/relief";
import { roughNoise } from "../kit/tiling";
import type { GroundBuilder } from "./ground";

interface WallForm {
  /**
   * Heights of the stones, in centimetres: the tallest are as high as a course, the lowest lie two or three to a
   * course.
   */
  stoneCm: readonly [lowest: number, tallest: number];
  jointCm?: number;
  /** Over how many centimetres the edges are rounded. */
  roundCm?: number;
  /** How far the edges are from straight, in centimetres. */
  unevenCm?: number;
  /** How rough the faces are, 0 to 1. */
  rough?: number;
  /** How much the stones differ in brightness. */
  varied?: number;
  /** Brightness of the joints, where a stone's is 0.5: mortar is bright, a dry joint dark. */
  joint?: number;
  lichen?: number;
  moss?: number;
}

/** One stone, its edges in centimetres from where the first piece starts. */
interface Stone {
  left: number;
  right: number;
  low: number;
  high: number;
  /** Centimetres missing at both ends of each of its four sides, so that no stone is a true rectangle. */
  skew: readonly number[];
  id: number;
}

/**
 * Squared stones of all sizes, laid in courses. Straight joints part the picture into pieces, which the program lays in
 * ever new order (`laidUv`): no long wall repeats.
 */
export const wall =
  (form: WallForm): GroundBuilder =>
  (name, size, metres) => {
    const {
      jointCm = 1.2,
      roundCm = 2,
      unevenCm = 1,
      rough = 0.6,
      varied = 0.2,
      joint = 0.36,
      lichen = 0.4,
      moss = 0,
    } = form;
    const pieces = layPieces(name, metres * 100, form);
    const [cmAcross, cmUp] = [(metres * 100) / masonryPieces.across, (metres * 100) / masonryPieces.up];
    const noise = (what: string, perM: number, octaves: number, gain = 0.5, down = perM) =>
      roughNoise(`${name} ${what}`, Math.round(metres * perM), { octaves, gain, down: Math.round(metres * down) });
    const [edges, skin, layers, stains, spots, growing] = [
      noise("edges", 9, 4, 0.55),
      noise("skin", 14, 6, 0.7),
      noise("layers", 3, 5, 0.6, 16),
      noise("stains", 2, 5),
      noise("lichen", 11, 5, 0.62),
      noise("moss", 5, 6, 0.65),
    ];
    const [shades, growth] = [new Field(size), new Field(size)];
    const heights = new Field(size)
      .paint((u, v, _old, px, py) => {
        const [x, y] = [
          fract(u - masonryPieces.inset / masonryPieces.across) * metres * 100,
          fract(v - masonryPieces.inset / masonryPieces.up) * metres * 100,
        ];
        const piece = pieces[Math.floor(y / cmUp)][Math.floor(x / cmAcross)];
        const stone = piece.find(({ right, high }) => x < right && y < high)!;
        const { left, right, low, high, id, skew } = stone;
        const [across, up] = [(x - left) / (right - left), (y - low) / (high - low)];
        const toSide = Math.min(x - left - lerp(skew[0], skew[1], up), right - x - lerp(skew[2], skew[3], up));
        const toBed = Math.min(y - low - lerp(skew[4], skew[5], across), high - y - lerp(skew[6], skew[7], across));
        const corner = 0.6 * roundCm + 1.6 * fract(id * 13);
        const inward =
          toSide < corner && toBed < corner
            ? corner - Math.hypot(corner - toSide, corner - toBed)
            : Math.min(toSide, toBed);
        const edgeCm = inward + unevenCm * (edges(u, v) - 0.5) * 3;

        const face = skin(u, v);
        const bedding = fract(id * 31) < 0.5 ? layers(u, v) : layers(fract(u + 0.37), fract(v + 0.61));
        const isStone = smoothStep(jointCm * 0.2, jointCm * 0.4 + 0.25, edgeCm);
        const dome = Math.sqrt(smoothStep(0, roundCm, edgeCm));
        const tilt = (across - 0.5) * Math.cos(id * 50) + (up - 0.5) * Math.sin(id * 50);
        const own = 0.5 + varied * (fract(id * 9) - 0.5);
        const pits = smoothStep(0.6, 0.72, skin(fract(v + 0.3), fract(u + 0.6)));
        // Brightness of a worn stone. Worlds show it with more contrast, and lay stains of their own over it: with
        // strong ones here, a wall would look scorched.
        const worn =
          (1 + rough * (0.8 * (face - 0.5) + 0.6 * (bedding - 0.5) - 0.25 * pits)) * (0.91 + 0.18 * stains(u, v));
        // Lichen sits in pale spots on some of the stones.
        const spotted = lichen * smoothStep(0.56, 0.64, spots(u, v) + 0.08 * (fract(id * 23) - 0.5)) * isStone;
        const mossy =
          moss > 0 ? smoothStep(1.02 - moss * 0.62, 1.1 - moss * 0.62, growing(u, v) + 0.3 * (1 - dome)) : 0;
        growth.set(px, py, mossy);
        const bare = lerp(joint * (0.8 + 0.4 * face), lerp(own * worn, 0.62 + 0.12 * face, 0.55 * spotted), isStone);
        shades.set(px, py, lerp(bare, 0.28 + 0.3 * skin(v, u), mossy));
        return (
          lerp(
            0.3 + 0.1 * face,
            0.46 +
              0.16 * dome +
              rough * (0.55 * face + 0.2 * bedding + 0.12 * tilt - 0.06 * pits) +
              0.08 * fract(id * 5),
            isStone,
          ) +
          0.08 * mossy
        );
      })
      .normalised();
    const perCm = size / metres / 100;
    const lit = photographed(heights, shades, {
      relief: 2.2,
      hollows: 0.3,
      radius: Math.max(2, Math.round(1.4 * perCm)),
    });
    return { heights, shades: lit, growth: moss > 0 ? growth : undefined };
  };

/** Rows of pieces, lowest first, each with its stones from left to right and upwards. */
function layPieces(name: string, sizeCm: number, { stoneCm: [lowest, tallest], unevenCm = 1 }: WallForm): Stone[][][] {
  const draw = chance(name);
  const split = (left: number, right: number, low: number, high: number): Stone[] => {
    const [width, height] = [right - left, high - low];
    const share = draw.between(0.36, 0.64);
    const least = Math.min(share, 1 - share);
    // Stones lie: none stands on its narrow side.
    const isLong = width > 2.6 * height || draw() < 0.55;
    if (isLong && least * width > 0.75 * height && width > 1.25 * lowest) {
      const at = left + share * width;
      return [...split(left, at, low, high), ...split(at, right, low, high)];
    }
    if (least * height > 0.8 * lowest && (height > tallest || width < 1.15 * height || draw() < 0.5)) {
      const at = low + share * height;
      return [...split(left, right, low, at), ...split(left, right, at, high)];
    }
    return [
      { left, right, low, high, id: draw(), skew: Array.from({ length: 8 }, () => draw.between(-0.3, 0.5) * unevenCm) },
    ];
  };
  const { across, up } = masonryPieces;
  const [width, height] = [sizeCm / across, sizeCm / up];
  return Array.from({ length: up }, (_, row) =>
    Array.from({ length: across }, (_, column) =>
      split(column * width, (column + 1) * width, row * height, (row + 1) * height),
    ),
  );
}
