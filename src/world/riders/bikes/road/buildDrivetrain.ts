import { InstancedMesh, Matrix4, type Object3D } from "three";
import {
  at,
  bottomBracket,
  chainPitch,
  moved,
  palette,
  pitchRadius,
  rearAxle,
  seatAxis,
  seatNormal,
} from "../bikeGeometry";
import type { BikeMaterials } from "../bikeMaterials";
import { colouredGeometry } from "../colouredGeometry";
import { type DetailSpec, levelPick } from "../detail";
import type { PartBins } from "../partBins";
import { resampleLoop, type SidePoint, splinePoints } from "../paths";
import { ringStack, toothedRing } from "../rings";
import { sweepTube } from "../sweepTube";
import { colouredBox, tubeBetween } from "../tubes";
import { chainCircles, chainLinkGeometry, chainPath, chainX, jockeys } from "./chain";

const { carbon, grey, silver, darkMetal } = palette;
const onChain = ({ z, y }: SidePoint) => at(chainX(z), y, z);

/** Builds chain and derailleurs. The links of a fine chain are instanced meshes right below `root`. */
export function buildDrivetrain(bins: PartBins, detail: DetailSpec, root: Object3D, materials: BikeMaterials): void {
  const line = chainPath(chainCircles);
  const length = line.reduce((sum, { z, y }, i) => sum + Math.hypot(z - line.at(i - 1)!.z, y - line.at(i - 1)!.y), 0);
  if (detail.hd) {
    root.add(...linkMeshes(resampleLoop(line, Math.round(length / chainPitch)).pts, materials));
    buildFrontDerailleur(bins);
  } else if (detail.hi) {
    bins.add("metal", chainStrip(resampleLoop(line, Math.round(length / (3 * chainPitch))).pts));
  } else {
    const [, ring, lower] = chainCircles;
    const below = (circle: typeof ring) => onChain({ z: circle.z, y: circle.y - circle.radius });
    for (const [from, to] of [
      [onChain(line[0]), onChain(line[1])],
      [below(ring), below(lower)],
    ])
      bins.add("metal", tubeBetween(from, to, 0.004, 0.004, 3, 0x6d7177, false));
  }
  buildRearDerailleur(bins, detail);
}

function linkMeshes(points: readonly SidePoint[], { metal }: BikeMaterials): InstancedMesh[] {
  return [true, false].map((isOuter) => {
    const links = new InstancedMesh(
      chainLinkGeometry(isOuter),
      metal,
      isOuter ? Math.ceil(points.length / 2) : Math.floor(points.length / 2),
    );
    links.name = isOuter ? "bike-chain-outer" : "bike-chain-inner";
    links.castShadow = true;
    for (let i = 0; i < links.count; i++) {
      const k = 2 * i + (isOuter ? 0 : 1);
      const [from, to] = [points[k], points[(k + 1) % points.length]];
      const [dz, dy] = [to.z - from.z, to.y - from.y];
      const place = new Matrix4().makeRotationX(-Math.atan2(dy, dz)).scale(at(1, 1, Math.hypot(dz, dy) / chainPitch));
      links.setMatrixAt(i, place.setPosition(onChain(from)));
    }
    return links;
  });
}

/** A band with four sides, light and dark in turn. */
function chainStrip(points: readonly SidePoint[]) {
  const positions: number[] = [];
  const colours: number[] = [];
  const indices: number[] = [];
  const corners = (k: number) => {
    const [before, point, after] = [-1, 0, 1].map((step) => points[(k + step + points.length) % points.length]);
    const [dz, dy] = [after.z - before.z, after.y - before.y];
    const across = at(0, dz, -dy).setLength(0.0039);
    const middle = onChain(point);
    return [
      [0.0032, 1],
      [-0.0032, 1],
      [-0.0032, -1],
      [0.0032, -1],
    ].flatMap(([x, side]) => [middle.x + x, middle.y + side * across.y, middle.z + side * across.z]);
  };
  for (let k = 0; k < points.length; k++) {
    const first = colours.length;
    positions.push(...corners(k), ...corners(k + 1));
    colours.push(...Array<number>(8).fill(k % 2 ? 0x8e939a : 0x4d5158));
    for (let j = 0; j < 4; j++) {
      const [a, b] = [first + j, first + ((j + 1) % 4)];
      indices.push(a, a + 4, b, b, a + 4, b + 4);
    }
  }
  return colouredGeometry(positions, colours, indices);
}

function buildRearDerailleur(bins: PartBins, detail: DetailSpec): void {
  const { hi, hd } = detail;
  const [upper, lower] = [jockeys.upper, jockeys.lower].map(({ z, y }) => at(-0.0412, y, z));
  if (!hi) {
    bins.add("carbon", colouredBox(0.012, 0.09, 0.03, upper.clone().lerp(lower, 0.5), carbon));
    return;
  }
  const behind = (x: number, y: number, z: number) => at(x, y, z).add(rearAxle);
  const body = [
    behind(-0.074, -0.016, -0.006),
    behind(-0.083, -0.032, -0.036),
    behind(-0.074, -0.052, -0.04),
    at(-0.012, 0.012, -0.012).add(upper),
  ];
  bins.add(
    "carbon",
    sweepTube(splinePoints(body, levelPick(detail, 2, 4, 12)), {
      radial: levelPick(detail, 4, 6, 14),
      n: 3,
      caps: true,
      w: (t) => 0.009 + 0.003 * Math.sin(Math.PI * t),
      d: (t) => 0.011 + 0.004 * Math.sin(Math.PI * t),
      color: (t) => (hd && t > 0.35 && t < 0.6 ? darkMetal : carbon),
    }),
  );
  const down = lower.clone().sub(upper).normalize();
  for (const isOutboard of [true, false]) {
    const plate = at(isOutboard ? -0.0072 : 0.0072, 0, 0);
    bins.add(
      "carbon",
      sweepTube(
        splinePoints(
          [moved(upper, [-0.028, down]).add(plate), moved(lower, [0.028, down]).add(plate)],
          levelPick(detail, 2, 6, 12),
        ),
        {
          radial: levelPick(detail, 4, 8, 14),
          n: 2.4,
          caps: true,
          color: isOutboard ? carbon : grey,
          w: 0.0011,
          d: (t) => 0.026 * (isOutboard ? 1 : 0.9) * Math.max(0.02, 1 - (2 * t - 1) ** 8) ** 0.25,
        },
      ),
    );
  }
  for (const middle of [upper, lower]) {
    const wheel = hd ? toothedRing(12, 0, 0.0034, 0.008, -1, true, 0x2b2d32, 0x3a3d43) : disc(pitchRadius(12) + 0.002);
    bins.add("metal", wheel.translate(middle.x, middle.y, middle.z));
    bins.add(
      "metal",
      tubeBetween(
        at(-0.0095, 0, 0).add(middle),
        at(0.0085, 0, 0).add(middle),
        0.0045,
        0.0045,
        levelPick(detail, 4, 6, 10),
        silver,
      ),
    );
  }
}

const disc = (radius: number) =>
  ringStack(
    [
      [0.001, -0.0017],
      [radius, -0.0017],
      [radius, 0.0017],
      [0.001, 0.0017],
    ],
    10,
    () => 0x2f3237,
  );

function buildFrontDerailleur(bins: PartBins): void {
  const overRing = (x: number, radius: number, degrees: number) => {
    const angle = (degrees * Math.PI) / 180;
    return at(x, radius * Math.sin(angle), radius * Math.cos(angle)).add(bottomBracket);
  };
  for (const [x, d] of [
    [-0.052, 0.0105],
    [-0.037, 0.0075],
  ]) {
    const arc = Array.from({ length: 9 }, (_, k) => overRing(x, 0.118, 64 + (44 * k) / 8));
    bins.add("carbon", sweepTube(arc, { radial: 8, n: 3, w: 0.0011, d, color: carbon, caps: true }));
  }
  const mount = moved(bottomBracket, [0.165, seatAxis], [0.012, seatNormal]);
  const fromMount = (x: number, y: number, z: number) => at(x, y, z).add(mount);
  bins.add(
    "carbon",
    sweepTube(
      splinePoints([overRing(-0.0495, 0.13, 84), fromMount(-0.028, -0.004, 0.004), fromMount(-0.016, 0, 0)], 6),
      { radial: 10, n: 3, w: 0.006, d: 0.008, color: grey, caps: true },
    ),
  );
  bins.add(
    "metal",
    tubeBetween(fromMount(-0.026, 0.012, 0.008), fromMount(-0.03, 0.012, 0.008), 0.003, 0.003, 6, silver),
  );
}
