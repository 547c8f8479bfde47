import { type BufferGeometry, Float32BufferAttribute, LatheGeometry, Quaternion, Vector2 } from "three";
import { linearColour } from "../../../../core/colour";
import { lightness } from "../../kitColors";
import { at, bottomBracket, headBottom, moved, palette, steerAxis } from "../bikeGeometry";
import { type BikeColours, type DetailSpec, levelPick } from "../detail";
import type { PartBins } from "../partBins";
import { splinePoints } from "../paths";
import { sweepTube } from "../sweepTube";

/** Radius and height of each ring from below, for each level of detail. */
const outlines: readonly (readonly (readonly [number, number])[])[] = [
  [
    [0, 0],
    [0.036, 0.004],
    [0.036, 0.17],
    [0.018, 0.2],
    [0, 0.225],
  ],
  [
    [0, 0],
    [0.034, 0],
    [0.0365, 0.008],
    [0.0365, 0.168],
    [0.028, 0.19],
    [0.0175, 0.197],
    [0.0175, 0.213],
    [0.006, 0.229],
    [0, 0.231],
  ],
  [
    [0, 0],
    [0.03, 0],
    [0.0365, 0.006],
    [0.0365, 0.07],
    [0.0335, 0.088],
    [0.0365, 0.108],
    [0.0365, 0.168],
    [0.031, 0.186],
    [0.019, 0.194],
    [0.0175, 0.197],
    [0.0175, 0.213],
    [0.009, 0.218],
    [0.006, 0.229],
    [0, 0.231],
  ],
];

/** Builds a bottle in its cage on the down tube. */
export function buildBottle(bins: PartBins, colours: BikeColours, detail: DetailSpec): void {
  const along = moved(headBottom, [0.04, steerAxis]).sub(bottomBracket).normalize();
  const away = at(0, along.z, -along.y);
  if (away.y < 0) away.negate();
  const base = moved(bottomBracket, [0.11, along], [0.08, away]);
  bins.add(
    "rubber",
    bottle(colours, detail)
      .applyQuaternion(new Quaternion().setFromUnitVectors(at(0, 1, 0), along))
      .translate(base.x, base.y, base.z),
  );
  if (!detail.hi) return;
  for (const s of [1, -1]) {
    const cage = [
      [0.02, 0.012, -0.044],
      [0.03, 0.03, -0.02],
      [0.08, 0.034, -0.012],
      [0.15, 0.033, -0.014],
      [0.172, 0.022, -0.036],
    ].map(([up, side, off]) => moved(base, [up, along], [off, away]).add(at(s * side, 0, 0)));
    bins.add(
      "carbon",
      sweepTube(splinePoints(cage, levelPick(detail, 2, 6, 16)), {
        radial: levelPick(detail, 4, 4, 6),
        n: 2.6,
        w: 0.0032,
        d: 0.0045,
        color: palette.carbon,
      }),
    );
  }
  if (!detail.hd) return;
  const foot = [
    moved(base, [0.012, along], [-0.042, away]),
    moved(base, [-0.004, along], [-0.02, away]),
    moved(base, [-0.004, along]),
  ];
  bins.add(
    "carbon",
    sweepTube(splinePoints(foot, 6), { radial: 6, n: 3, w: 0.009, d: 0.003, color: palette.carbon, caps: true }),
  );
}

function bottle({ frame, accent }: BikeColours, detail: DetailSpec): BufferGeometry {
  const geometry: BufferGeometry = new LatheGeometry(
    outlines[detail.lvl].map(([radius, height]) => new Vector2(radius, height)),
    levelPick(detail, 6, 10, 24),
  );
  const { position } = geometry.attributes;
  const [cap, band, body] = [0x1e1f23, frame, lightness(accent) > 0.55 ? accent : 0xe9ecef].map(linearColour);
  const colours = new Float32Array(3 * position.count);
  for (let i = 0; i < position.count; i++) {
    const height = position.getY(i);
    colours.set(height > 0.192 ? cap : detail.hd && height > 0.09 && height < 0.105 ? band : body, 3 * i);
  }
  return geometry.deleteAttribute("uv").setAttribute("color", new Float32BufferAttribute(colours, 3));
}
