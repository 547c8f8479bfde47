import { type BufferGeometry, CatmullRomCurve3, SphereGeometry, TorusGeometry, Vector3 } from "three";
import { linearColour } from "../../../core/colour";
import { headBackAt } from "../body/headBack";
import { tubeAlongCurve } from "./sweeps";
import { TriBuilder } from "./triBuilder";

/** Hair that hangs out under a helmet. A tail swings about `pivot`. */
export interface HairPiece {
  geo: BufferGeometry;
  pivot: Vector3;
  swing: boolean;
}

export interface HairOptions {
  /** Colours of the hair and of what ties it. */
  colour: number;
  tie: number;
  isHigh: boolean;
  /** How far back head and neck reach, from `headBackOf`. */
  back: ArrayLike<number> | undefined;
}

/** Builds the hair that hangs out under a helmet. Short hair is only painted on the skin. */
export function buildHair(style: string, head: Vector3, options: HairOptions): HairPiece | undefined {
  if (style === "bun") return bun(head, options);
  return style === "ponytail" || style === "braid"
    ? tail(style === "braid" && options.isHigh, head, options)
    : undefined;
}

/** Metres that the nape moves ahead while a rider bends and looks up the road. */
const napeM = 0.013;

/** Builds hair that is gathered on the scalp, with a knot below. */
function bun(head: Vector3, { colour, tie, isHigh, back }: HairOptions): HairPiece {
  const up = back ? -0.068 : -0.078;
  const depth = back ? headBackAt(back, up) - 0.012 + napeM : -0.098;
  const ball = isHigh ? new SphereGeometry(1, 14, 10) : new SphereGeometry(1, 7, 5);
  const { position } = ball.attributes;
  for (let i = 0; isHigh && i < position.count; i++) {
    const [x, y, z] = [position.getX(i), position.getY(i), position.getZ(i)];
    const lobe = 1 + 0.06 * Math.sin(7 * Math.atan2(y, x)) * Math.sqrt(Math.max(0, 1 - z * z));
    position.setXY(i, x * lobe, y * lobe);
  }
  const builder = new TriBuilder();
  gather(builder, new Vector3(0, up, depth).add(head), head, { colour, tie, isHigh, back });
  builder.addGeometry(
    ball.scale(0.025, 0.02, 0.017).translate(head.x, head.y + up, head.z + depth),
    linearColour(colour),
  );
  builder.addGeometry(
    ring(0.017, 0.0035, isHigh).translate(head.x, head.y + up, head.z + depth + 0.01),
    linearColour(tie),
  );
  return { geo: builder.build(), pivot: new Vector3(head.x, head.y + up, head.z + depth + 0.008), swing: false };
}

/** Adds the hair on its way from the scalp to where it is tied. */
function gather(builder: TriBuilder, tied: Vector3, head: Vector3, { colour, isHigh, back }: HairOptions): void {
  const y = -0.025;
  const scalp = new Vector3(0, y, (back ? headBackAt(back, y) : -0.09) + 0.016).add(head);
  tubeAlongCurve(builder, new CatmullRomCurve3([scalp, tied]), {
    segments: isHigh ? 4 : 1,
    sides: isHigh ? 9 : 5,
    radius: (share) => 0.012 + 0.006 * share,
    colour: linearColour(colour),
  });
}

function tail(isPlaited: boolean, head: Vector3, { colour, tie, isHigh, back }: HairOptions): HairPiece {
  const depth = back ? headBackAt(back, -0.06) - 0.004 : -0.1;
  const root = new Vector3(0, -0.06, depth).add(head);
  // The tail swings backwards while one rides, and lies along the back.
  const path = new CatmullRomCurve3(
    [
      [0, 0],
      [-0.045, -0.009],
      [-0.095, -0.013],
      [-0.145, -0.009],
      [-0.19, 0.002],
    ].map(([y, z]) => new Vector3(0, y, z).add(root)),
  );
  const builder = new TriBuilder();
  const hair = linearColour(colour);
  const closing = (share: number, from: number, least: number) =>
    share > from ? Math.sqrt(Math.max(least, 1 - ((share - from) / (1 - from)) ** 2)) : 1;
  if (isPlaited) {
    for (let k = 0; k < 3; k++) {
      const strand = Array.from({ length: 25 }, (_, i) => {
        const share = i / 24;
        const turn = 3.2 * 2 * Math.PI * share + (k * 2 * Math.PI) / 3;
        const aside = 0.008 * (1 - 0.4 * share);
        return path.getPointAt(share).add(new Vector3(Math.sin(turn) * aside, 0, Math.sin(2 * turn) * aside * 0.45));
      });
      tubeAlongCurve(builder, new CatmullRomCurve3(strand), {
        segments: 16,
        sides: 5,
        radius: (share) => (0.0115 - 0.004 * share) * closing(share, 0.9, 0.1),
        colour: hair,
      });
    }
    const { x, y, z } = path.getPointAt(0.92);
    builder.addGeometry(
      ring(0.009, 0.004, isHigh)
        .rotateX(Math.PI / 2)
        .translate(x, y, z),
      linearColour(tie),
    );
  } else {
    const [segments, sides] = isHigh ? [14, 9] : [6, 6];
    // The tail is narrow where it is tied, and pointed.
    const radius = (share: number) =>
      (0.0135 + 0.011 * Math.sin(Math.PI * share ** 0.65)) * (share > 0.99 ? 0.05 : closing(share, 0.7, 0.05));
    tubeAlongCurve(builder, path, { segments, sides, radius, colour: hair, squash: 0.85 });
  }
  builder.addGeometry(
    ring(0.0165, 0.005, isHigh)
      .rotateX(Math.PI / 2 - 0.2)
      .translate(root.x, root.y - 0.006, root.z - 0.001),
    linearColour(tie),
  );
  gather(builder, root, head, { colour, tie, isHigh, back });
  return { geo: builder.build(), pivot: root, swing: true };
}

const ring = (radius: number, thick: number, isHigh: boolean): TorusGeometry =>
  new TorusGeometry(radius, thick, 5, isHigh ? 12 : 6);
