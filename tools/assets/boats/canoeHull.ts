import { lerp } from "../../../src/core/easing";
import { type Along, Hull } from "./hull";

/**
 * Hull of a canoe. Both ends are alike: sharp, drawn up, and round from the keel to the rail. `rake` is how far that
 * curve reaches.
 */
export class CanoeHull extends Hull {
  override readonly hasRoundStern = true;

  override edge(along: Along): number {
    const [stern, lowest, bow] = this.form.sheer;
    return lerp(lowest, along < 0.5 ? stern : bow, Math.abs(2 * along - 1) ** 3.2);
  }

  /** The bottom reaches up into both ends: else the floor would stand out through the planks there. */
  override bottomTo(along: Along): number {
    return Math.max(lerp(this.keel(along), this.edge(along), 0.15), this.form.paintTo);
  }

  protected override planksAt(along: Along, up: number): readonly [wide: number, back: number] {
    const { beam, rake = 0, fullness = 2 } = this.form;
    const out = 2 * along - 1;
    const wide = (beam / 2) * Math.max(0, 1 - out ** 2) ** 1.1 * (1 - (1 - up) ** fullness) ** (1 / fullness);
    return [wide, Math.sign(out) * rake * (1 - Math.sqrt(1 - (1 - up) ** 2)) * Math.abs(out) ** 5];
  }
}
