import type { BufferGeometry } from "three";
import { colouredGeometry, joinRings } from "../../../src/world/riders/bikes/colouredGeometry";
import { type DetailSpec, levelPick } from "../../../src/world/riders/bikes/detail";
import type { SidePoint } from "../../../src/world/riders/bikes/paths";

interface CaseForm {
  /** The case's round ends, at the crank and at the rear hub: their middles and radii. */
  front: readonly [middle: SidePoint, radius: number];
  rear: readonly [middle: SidePoint, radius: number];
  /** Where the case's outer and inner faces lie across the bike. */
  outer: number;
  inner: number;
  colour: number;
}

/** Builds a closed box around the whole chain, with rounded edges. */
export function chainCase(detail: DetailSpec, { front, rear, outer, inner, colour }: CaseForm): BufferGeometry {
  const [[crank, frontRadius], [hub, rearRadius]] = [front, rear];
  const [dz, dy] = [crank.z - hub.z, crank.y - hub.y];
  const length = Math.hypot(dz, dy);
  const along = Math.atan2(dy, dz);
  // Angle from the line between both ends to the points where the straight sides touch their circles.
  const side = Math.acos((frontRadius - rearRadius) / length);
  const steps = levelPick(detail, 3, 7, 16);
  const outline = (
    [
      [front, along - side, 2 * side],
      [rear, along + side, 2 * (Math.PI - side)],
    ] as const
  ).flatMap(([[middle, radius], from, sweep]) =>
    Array.from({ length: steps + 1 }, (_, k) => ({ middle, radius, angle: from + (sweep * k) / steps })),
  );
  const positions: number[] = [];
  const colours: number[] = [];
  const indices: number[] = [];
  const out = Math.sign(outer - inner);
  // Rings of vertices: place across the bike, and distance inwards from the outline. Edge, face and the pressed middle
  // don't share vertices, so that each is shaded flat.
  const bands: readonly (readonly (readonly [x: number, inset: number])[])[] = detail.hi
    ? [
        [
          [inner, 1],
          [inner, 0],
        ],
        [
          [inner, 0],
          [outer - out * 0.005, 0],
          [outer - out * 0.0015, 0.0018],
          [outer, 0.006],
        ],
        [
          [outer, 0.006],
          [outer, 0.017],
        ],
        [
          [outer, 0.017],
          [outer - out * 0.002, 0.0195],
        ],
        [
          [outer - out * 0.002, 0.0195],
          [outer - out * 0.002, 1],
        ],
      ]
    : [
        [
          [inner, 1],
          [inner, 0],
        ],
        [
          [inner, 0],
          [outer, 0],
        ],
        [
          [outer, 0],
          [outer, 1],
        ],
      ];
  for (const band of bands) {
    for (const [k, [x, inset]] of band.entries()) {
      const first = colours.length;
      for (const {
        middle: { z, y },
        radius,
        angle,
      } of outline) {
        const reach = Math.max(0, radius - inset);
        positions.push(x, y + reach * Math.sin(angle), z + reach * Math.cos(angle));
        colours.push(colour);
      }
      if (k > 0)
        joinRings(
          indices,
          out < 0 ? first - outline.length : first,
          out < 0 ? first : first - outline.length,
          outline.length,
        );
    }
  }
  return colouredGeometry(positions, colours, indices);
}
