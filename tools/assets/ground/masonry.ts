import { lerp, smoothStep } from "../../../src/core/easing";
import { clamp, fract } from "../../../src/core/numbers";
import { Field } from "../kit/field";
import { photographed } from "../kit/relief";
import { cells, roughNoise } from "../kit/tiling";
import { courses } from "./courses";
import type { GroundBuilder } from "./ground";

interface StoneForm {
  /** Width and height of a stone, in centimetres. */
  stoneCm: readonly [width: number, height: number];
  jointCm?: number;
  /** Over how many centimetres the edges are rounded. */
  roundCm?: number;
  uneven?: number;
  /** How rough the faces are, 0 to 1. */
  rough?: number;
  /** How much the stones differ in brightness. */
  varied?: number;
  /** Brightness of the joints. */
  joint?: number;
  moss?: number;
  /**
   * Share of stones from another quarry. They have the surface's `growth` colours, which are those of moss elsewhere.
   */
  mixed?: number;
  /** How far a row starts from the one below, in stones. */
  shift?: number;
  /** How far edges wander, in centimetres. */
  wobbleCm?: number;
}

/** Stones in rows: walls of blocks, bricks, paving. */
export const laid =
  (form: StoneForm): GroundBuilder =>
  (name, size, metres) => {
    const {
      stoneCm: [width, height],
      uneven = 0.15,
      shift,
    } = form;
    const at = courses(name, {
      across: Math.round((metres * 100) / width),
      rows: Math.round((metres * 100) / height),
      uneven,
      shift,
    });
    return built(name, size, metres, form, (u, v) => {
      const { edge, id, x, y } = at(u, v);
      return { edgeCm: edge * metres * 100, id, x, y };
    });
  };

/** Stones as they were found, fitted together: rubble walls, old cobbles. */
export const fitted =
  (form: StoneForm): GroundBuilder =>
  (name, size, metres) => {
    const [across, down] = form.stoneCm.map((cm) => Math.round((metres * 100) / cm));
    const at = cells(name, across, down, 0.62);
    const cellCm = Math.min(...form.stoneCm);
    return built(name, size, metres, form, (u, v) => {
      const { near, next, id, dx, dy } = at(u, v);
      return { edgeCm: ((next - near) / 2) * cellCm, id, x: clamp(0.5 - dx, 0, 1), y: clamp(0.5 - dy, 0, 1) };
    });
  };

interface Place {
  edgeCm: number;
  id: number;
  x: number;
  y: number;
}

function built(
  name: string,
  size: number,
  metres: number,
  { jointCm = 1, roundCm = 2, rough = 0.5, varied = 0.3, joint = 0.3, moss = 0, mixed = 0, wobbleCm = 0.8 }: StoneForm,
  placeAt: (u: number, v: number) => Place,
) {
  const bent = ["x", "y"].map((axis) => roughNoise(`${name} bent ${axis}`, Math.round(metres * 7), { octaves: 3 }));
  const skin = roughNoise(`${name} skin`, Math.round(metres * 16), { octaves: 5, gain: 0.62 });
  const stains = roughNoise(`${name} stains`, 4, { octaves: 5 });
  const growing = roughNoise(`${name} moss`, 7, { octaves: 6, gain: 0.65 });
  const wobble = wobbleCm / metres / 50;
  const [shades, growth] = [new Field(size), new Field(size)];
  const heights = new Field(size)
    .paint((u, v, _old, x, y) => {
      const {
        edgeCm,
        id,
        x: across,
        y: up,
      } = placeAt(u + (bent[0](u, v) - 0.5) * wobble, v + (bent[1](u, v) - 0.5) * wobble);
      const face = skin(u, v);
      const stone = smoothStep(jointCm * 0.35, jointCm * 0.75, edgeCm);
      const dome = Math.sqrt(smoothStep(0, roundCm + jointCm / 2, edgeCm));
      const tilt = (across - 0.5) * Math.cos(id * 50) + (up - 0.5) * Math.sin(id * 50);
      const mossy = moss > 0 ? smoothStep(1.02 - moss * 0.62, 1.1 - moss * 0.62, growing(u, v) + 0.32 * (1 - dome)) : 0;
      growth.set(x, y, fract(id * 17) < mixed ? stone : mossy);
      const bare = lerp(
        joint * (0.75 + 0.5 * face),
        (0.5 + varied * (fract(id * 9) - 0.5)) * lerp(1, 0.55 + 0.9 * face, rough) * (0.85 + 0.3 * stains(u, v)),
        stone,
      );
      shades.set(x, y, lerp(bare, 0.3 + 0.35 * skin(v, u), mossy));
      return (
        lerp(0.12 * face, 0.4 + 0.35 * dome + rough * (0.25 * face + 0.14 * tilt) + 0.08 * fract(id * 5), stone) +
        0.12 * mossy
      );
    })
    .normalised();
  const perCm = size / metres / 100;
  const lit = photographed(heights, shades, { relief: 3, hollows: 1.1, radius: Math.max(2, Math.round(1.6 * perCm)) });
  return { heights, shades: lit, growth: moss > 0 || mixed > 0 ? growth : undefined };
}
