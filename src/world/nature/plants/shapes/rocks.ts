import { BufferAttribute, BufferGeometry, Vector3 } from "three";
import { seededRandom } from "../../../space/random";
import { valueNoise } from "../../../space/valueNoise";
import { foliage, jitteredBlob, mergePlantParts, moveVertices } from "./plantParts";
import { softStone } from "./softStone";

/** Height above which wind sways a geometry: higher than any rock. */
const noWind = 99;

/** Angle in radians between two faces of broken stone from which on the edge between them stays sharp. */
export const bluntEdge = 0.65;

/**
 * Makes a rock. It has broken faces, or it would look like a molehill from afar. Like foliage it takes the tint of its
 * instance.
 */
export function rockGeometry(isDetailed: boolean, seed: number): BufferGeometry {
  return softStone(
    mergePlantParts([{ g: brokenPiece(1, isDetailed ? 2 : 1, [1.3, 1, 1], seed), color: foliage, ao: true }], noWind),
    bluntEdge,
  );
}

/**
 * A mottled stone that lies half sunk in the grass. Frost has broken faces off it: round all over, it would look like a
 * potato.
 */
export function stoneGeometry(seed: number, color: number, detail = 2): BufferGeometry {
  const random = seededRandom(seed);
  const faces = Array.from({ length: 7 }, (_, i) => {
    const [turn, up] = [((i + 0.7 * random()) * 2 * Math.PI) / 6, i === 6 ? 2.5 : 0.1 + 0.9 * random()];
    return { away: 0.13 + 0.06 * random(), way: new Vector3(Math.cos(turn), up, Math.sin(turn)).normalize() };
  });
  const stone = moveVertices(jitteredBlob(0.27, detail, seed, [1.15, 0.85, 0.95], 0.04), (at) => {
    for (const { away, way } of faces) at.addScaledVector(way, -0.92 * Math.max(0, at.dot(way) - away));
    // The stone is widest just below the ground.
    at.y = at.y < 0 ? 0.25 * at.y - 0.03 : at.y - 0.03;
  });
  return softStone(mottled(mergePlantParts([{ g: stone, color, ao: true }], noWind), seed));
}

function mottled(stone: BufferGeometry, seed: number): BufferGeometry {
  const { position, color } = stone.attributes;
  for (let i = 0; i < position.count; i++) {
    const light = 1 + 0.6 * valueNoise(14 * position.getX(i), 14 * (position.getZ(i) + position.getY(i)), seed);
    color.setXYZ(i, light * color.getX(i), light * color.getY(i), light * color.getZ(i));
  }
  return stone;
}

/** Earth or sand: `grassFieldChunk` gives it the colour of the ground. */
const earth = 0x000000;

/** Width, height and depth of a stone, where a splinter of it lies, and how large that is. */
const brokenForms = [
  { scale: [1.3, 0.72, 0.95], x: 0.42, z: 0.16, share: 0.42 },
  { scale: [1, 1, 0.85], x: -0.34, z: 0.24, share: 0.55 },
  { scale: [1.15, 0.82, 1.2], x: 0.12, z: -0.45, share: 0.34 },
] as const;

/**
 * A stone that was broken off a wall or by frost, with blunt edges by now. It is half sunk, and the ground has drifted
 * against its foot. Three seeds in a row give three forms.
 */
export function brokenStoneGeometry(seed: number, color: number, detail = 2): BufferGeometry {
  const { scale, x, z, share } = brokenForms[seed % brokenForms.length];
  const radiusM = 0.29;
  const stone = brokenPiece(radiusM, 1, scale, seed);
  const splinter = brokenPiece(share * radiusM, detail > 1 ? 1 : 0, scale, seed + 50).translate(x, 0, z);
  const drift = driftAround(scale[0] * radiusM, scale[2] * radiusM);
  return softStone(
    mottled(
      mergePlantParts(
        [
          { g: stone, color, ao: true },
          { g: splinter, color, ao: true },
          { g: drift, color: earth },
        ],
        noWind,
      ),
      seed,
    ),
    bluntEdge,
  );
}

function brokenPiece(
  radiusM: number,
  detail: number,
  scale: readonly [number, number, number],
  seed: number,
): BufferGeometry {
  const random = seededRandom(seed);
  const faces = Array.from({ length: 9 }, (_, i) => {
    const [turn, up] = [((i + 0.8 * random()) * 2 * Math.PI) / 6, i < 6 ? 0.5 * random() - 0.1 : 0.9 + 1.6 * random()];
    return {
      away: radiusM * (0.56 + 0.26 * random()),
      way: new Vector3(Math.cos(turn), up, Math.sin(turn)).normalize(),
    };
  });
  return moveVertices(jitteredBlob(radiusM, detail, seed, scale, 0.05), (at) => {
    for (const { away, way } of faces) at.addScaledVector(way, -0.96 * Math.max(0, at.dot(way) - away));
    at.y = (at.y < 0 ? 0.3 * at.y : at.y) - 0.22 * radiusM;
  });
}

/** A low ring, highest where it meets the stone. */
function driftAround(halfX: number, halfZ: number): BufferGeometry {
  const corners = 8;
  const at = (k: number, share: number, y: number) => {
    const turn = (-k * 2 * Math.PI) / corners;
    return [share * halfX * Math.cos(turn), y, share * halfZ * Math.sin(turn)];
  };
  const faces = Array.from({ length: corners }, (_, k) => {
    const [out, nextOut, up, nextUp] = [
      at(k, 1.35, -0.02),
      at(k + 1, 1.35, -0.02),
      at(k, 0.55, 0.08),
      at(k + 1, 0.55, 0.08),
    ];
    return [out, nextOut, up, up, nextOut, nextUp];
  });
  return new BufferGeometry().setAttribute("position", new BufferAttribute(new Float32Array(faces.flat(2)), 3));
}
