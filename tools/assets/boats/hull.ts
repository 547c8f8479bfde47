import { lerp } from "../../../src/core/easing";
import { clamp } from "../../../src/core/numbers";
import type { Structure } from "../kit/building/structure";
import type { Point } from "../kit/vectors";

/** A hull lies along z with its bow at +z; its keel touches y = 0. */
export interface HullForm {
  length: number;
  beam: number;
  /** Height of the upper edge at the stern, at its lowest place and at the bow. */
  sheer: readonly [stern: number, lowest: number, bow: number];
  /**
   * Width of the board that closes the stern, as a share of the beam. Without one, the stern is as pointed as the bow.
   */
  transom?: number;
  /** How far the foot of the stem lies behind its head. */
  rake?: number;
  /** Shape of the bottom, from 1.2 for a sharp one to 3 for a flat one. */
  fullness?: number;
  /** Upper edge of the paint that keeps weed off. */
  paintTo: number;
}

/** Place along a hull: 0 at the stern, 1 at the stem. */
export type Along = number;

const widest = 0.44;

export class Hull {
  /** Whether the stern is curved from the keel up, like the stem. */
  readonly hasRoundStern: boolean = false;

  constructor(readonly form: HullForm) {}

  edge(along: Along): number {
    const [stern, lowest, bow] = this.form.sheer;
    const out = along < 0.38 ? (0.38 - along) / 0.38 : (along - 0.38) / 0.62;
    return lerp(lowest, along < 0.38 ? stern : bow, out ** 2);
  }

  keel(along: Along): number {
    return 0.3 * this.form.sheer[1] * Math.max(0, Math.abs(along - 0.45) / 0.55) ** 5;
  }

  /** Height at which the bottom ends and the sides begin. */
  bottomTo(along: Along): number {
    return Math.max(this.keel(along), this.form.paintTo);
  }

  /** Returns a point on the planks at the height `y`; `inM` metres further in. */
  at(along: Along, y: number, side: number, inM = 0): Point {
    const [foot, head] = [this.keel(along), this.edge(along)];
    const [wide, back] = this.planksAt(along, clamp((y - foot) / (head - foot), 0, 1));
    return [side * Math.max(0, wide - inM), Math.max(y, foot), this.z(along) - back];
  }

  /**
   * Shape of the planks at a height `up`, 0 at the keel and 1 at the edge: how far they lie from the middle, and how
   * far behind the edge's place along z.
   */
  protected planksAt(along: Along, up: number): readonly [wide: number, back: number] {
    const { length, beam, transom = 0, rake = 0.12 * length, fullness = 2 } = this.form;
    const half =
      along < widest
        ? lerp(transom, 1, Math.sin(((Math.PI / 2) * along) / widest) ** 0.8)
        : Math.max(0, 1 - ((along - widest) / (1 - widest)) ** 2.3) ** 0.85;
    // The bottom gets sharper towards both ends.
    const round = lerp(fullness, 1.15, Math.abs(along - widest) ** 1.5);
    const wide = (beam / 2) * half * (1 - (1 - up) ** round) ** (1 / Math.max(1.1, round));
    return [wide, rake * (1 - up) ** 2 * along ** 5 - 0.35 * rake * (1 - up) * (1 - along) ** 6];
  }

  /** Returns the z of a place along the hull. */
  z(along: Along): number {
    return (along - 0.5) * this.form.length;
  }
}

interface Planking<Material extends string> {
  /** Materials of the planks below the water, above it, and of the uppermost one. */
  outside: readonly [bottom: Material, sides: Material, top: Material];
  inside: Material;
  rail: Material;
  /** Height of the floor or the deck. */
  floor: (along: Along) => number;
  floorBoards?: Material;
  /** How much higher a deck is in its middle than at its edges. */
  crown?: (along: Along) => number;
  thicknessM?: number;
  stations?: number;
  /** Number of planks above the paint. */
  planks?: number;
}

/** Builds planks outside and inside, a floor, and a rail along the upper edge. */
export function planked<Material extends string>(
  structure: Structure<Material>,
  hull: Hull,
  planking: Planking<Material>,
): void {
  const {
    outside: [bottom, sides, top],
    inside,
    rail,
    floor,
    floorBoards = inside,
    crown = () => 0,
    thicknessM = 0.05,
    stations = 11,
    planks = 4,
  } = planking;
  const { transom = 0 } = hull.form;
  const { chance } = structure;
  // Place of a station along the hull. Stations lie closer together towards a pointed end.
  const place = (i: number) => {
    const share = i / stations;
    return share - 0.07 * Math.sin(2 * Math.PI * share) * (transom > 0 ? share : 1);
  };
  const levels = planks > 2 ? [-1, -0.5] : [-1];
  for (let plank = 0; plank < planks; plank++) levels.push(plank / planks);
  levels.push(1);
  const heightAt = (along: Along, level: number) => {
    const line = hull.bottomTo(along);
    return level < 0 ? lerp(line, hull.keel(along), -level) : lerp(line, hull.edge(along), level);
  };
  const shades = levels.map(() => chance.between(-0.07, 0.07));
  for (const side of [1, -1]) {
    const quad = (material: Material, corners: Point[], shade: number) => {
      structure.face(material, side > 0 ? corners : corners.reverse(), shade);
    };
    for (let i = 0; i < stations; i++) {
      const [from, to] = [place(i), place(i + 1)];
      for (let level = 1; level < levels.length; level++) {
        const [low, high] = [levels[level - 1], levels[level]];
        const material = high <= 0 ? bottom : planks > 1 && level === levels.length - 1 ? top : sides;
        const corner = (along: Along, share: number) => hull.at(along, heightAt(along, share), side);
        const corners = [corner(to, low), corner(from, low), corner(from, high), corner(to, high)];
        // Splits the face into triangles along its other diagonal: else a round stern would have a dent.
        if (hull.hasRoundStern && i < stations / 2) corners.push(corners.shift()!);
        quad(material, corners, 0.52 + shades[level] + chance.between(-0.025, 0.025) - (low < 0 ? 0.1 : 0));
      }
      const within = (along: Along, y: number, inM = thicknessM) => hull.at(along, y, side, inM);
      const [floorFrom, floorTo] = [from, to].map((along) => Math.min(floor(along), hull.edge(along) - 0.01));
      const middle = (along: Along, low: number) => lerp(low, hull.edge(along), 0.5);
      for (const [a, b, c, d, shade] of [
        [floorFrom, floorTo, middle(to, floorTo), middle(from, floorFrom), 0.26],
        [middle(from, floorFrom), middle(to, floorTo), hull.edge(to), hull.edge(from), 0.44],
      ])
        quad(inside, [within(from, a), within(to, b), within(to, c), within(from, d)], shade);
      const [a, b] = [within(from, floorFrom), within(to, floorTo)];
      quad(
        floorBoards,
        [[0, a[1] + crown(from), a[2]], [0, b[1] + crown(to), b[2]], b, a],
        0.46 + chance.between(-0.06, 0.06),
      );
      // The rail stands out a little, and its edge catches light.
      const out = (along: Along, up: number) => {
        const [x, y, z] = hull.at(along, hull.edge(along), side);
        return [x + side * 0.022, y + up, z] as Point;
      };
      const lifted = ([x, y, z]: Point): Point => [x, y + 0.02, z];
      quad(
        rail,
        [
          out(to, 0.02),
          out(from, 0.02),
          lifted(within(from, hull.edge(from), thicknessM + 0.02)),
          lifted(within(to, hull.edge(to), thicknessM + 0.02)),
        ],
        0.68,
      );
      if (planks > 2) quad(rail, [out(to, -0.05), out(from, -0.05), out(from, 0.02), out(to, 0.02)], 0.5);
    }
  }
  if (transom > 0)
    stern(
      structure,
      hull,
      levels.map((level) => heightAt(0, level)),
      planking,
    );
}

/** The board that closes a stern, in the colours of the planks. */
function stern<Material extends string>(
  structure: Structure<Material>,
  hull: Hull,
  heights: readonly number[],
  planking: Planking<Material>,
): void {
  const {
    outside: [bottom, sides, top],
    inside,
    rail,
    floor,
    thicknessM = 0.05,
    planks = 4,
  } = planking;
  const corner = (y: number, side: number, inM = 0): Point => {
    const [x, up, z] = hull.at(0, y, side, inM);
    return [x, up, z + inM];
  };
  for (let i = 1; i < heights.length; i++) {
    const [low, high] = [heights[i - 1], heights[i]];
    structure.face(
      high <= hull.form.paintTo + 0.001 ? bottom : planks > 1 ? top : sides,
      [corner(low, 1), corner(low, -1), corner(high, -1), corner(high, 1)],
      0.42 + 0.02 * i,
    );
  }
  const [low, high] = [Math.min(floor(0), hull.edge(0) - 0.01), hull.edge(0)];
  structure.face(
    inside,
    [
      corner(low, -1, thicknessM),
      corner(low, 1, thicknessM),
      corner(high, 1, thicknessM),
      corner(high, -1, thicknessM),
    ],
    0.4,
  );
  const up = ([x, y, z]: Point): Point => [x, y + 0.02, z];
  structure.face(
    rail,
    [corner(high, 1), corner(high, -1), corner(high, -1, thicknessM), corner(high, 1, thicknessM)].map(up),
    0.66,
  );
}
