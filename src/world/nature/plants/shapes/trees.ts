import { type BufferGeometry, ConeGeometry, CylinderGeometry, Vector3 } from "three";
import { seededRandom } from "../../../space/random";
import { foliage, jitteredBlob, mergePlantParts, moveVertices, type PlantPart, trunkColour } from "./plantParts";

/** A trunk that stands on the ground. */
function trunk(top: number, bottom: number, height: number, sides: number): PlantPart {
  return { g: new CylinderGeometry(top, bottom, height, sides).translate(0, height / 2, 0), color: trunkColour };
}

function crown(g: BufferGeometry, soft: Vector3): PlantPart {
  return { g, color: foliage, ao: true, soft };
}

export function broadleafGeometry(isDetailed: boolean, seed: number): BufferGeometry {
  const middle = new Vector3(0, 5, 0);
  const parts = [trunk(0.16, 0.28, 3.6, isDetailed ? 7 : 5)];
  if (!isDetailed)
    return mergePlantParts(
      [...parts, crown(jitteredBlob(2.6, 0, seed, [1, 0.9, 1], 0.15).translate(0, 5, 0), middle)],
      2.5,
    );
  const random = seededRandom(seed);
  const branch = (length: number) => new CylinderGeometry(0.06, 0.11, length, 5);
  parts.push(
    { g: branch(1.8).rotateZ(0.7).translate(0.55, 3.6, 0), color: trunkColour },
    { g: branch(1.6).rotateZ(-0.6).rotateY(1.9).translate(-0.3, 3.7, 0.45), color: trunkColour },
  );
  for (let k = 0; k < 7; k++) {
    const angle = (2 * Math.PI * k) / 7 + random();
    const away = k === 0 ? 0 : 1.3 + 0.5 * random();
    const height = k === 0 ? 5.4 : 4.3 + 1.8 * random();
    const blob = jitteredBlob(1.5 + 0.7 * random(), 1, seed + k, [1, 0.85, 1]);
    parts.push(crown(blob.translate(Math.cos(angle) * away, height, Math.sin(angle) * away), middle));
  }
  return mergePlantParts(parts, 2.5);
}

export function pineGeometry(isDetailed: boolean, seed: number): BufferGeometry {
  const random = seededRandom(seed);
  const parts = [trunk(0.12, 0.24, 3, isDetailed ? 6 : 4)];
  const cones = isDetailed ? 5 : 2;
  const height = isDetailed ? 2.8 : 5.2;
  for (let k = 0; k < cones; k++) {
    const base = 1.8 + (isDetailed ? 1.55 : 2.6) * k;
    const cone = new ConeGeometry(
      (isDetailed ? 2.3 : 2.2) * (1 - (0.72 * k) / cones),
      height,
      isDetailed ? 9 : 6,
    ).translate(0, base + height / 2, 0);
    const g = cone.toNonIndexed();
    cone.dispose();
    // The lower edge is ragged.
    if (isDetailed) {
      moveVertices(g, (at) => {
        if (at.y >= base + 0.1 || Math.hypot(at.x, at.z) < 0.01) return;
        const out = 0.8 + 0.45 * random();
        at.set(at.x * out, at.y - 0.5 * random(), at.z * out);
      });
    }
    parts.push(crown(g, new Vector3(0, base + 0.3 * height, 0)));
  }
  return mergePlantParts(parts, 1.6);
}

export function poplarGeometry(isDetailed: boolean, seed: number): BufferGeometry {
  const middle = new Vector3(0, 7, 0);
  const blobs = isDetailed
    ? Array.from({ length: 4 }, (_, k) =>
        jitteredBlob(1.25, 1, seed + k, [1, 2.3, 1]).translate(
          0.35 * Math.sin(2.1 * k),
          4.6 + 1.9 * k,
          0.35 * Math.cos(2.1 * k),
        ),
      )
    : [jitteredBlob(1.5, 0, seed, [1, 4.2, 1], 0.1).translate(0, 7.2, 0)];
  return mergePlantParts([trunk(0.12, 0.22, 3, 5), ...blobs.map((blob) => crown(blob, middle))], 2);
}

export function farBushGeometry(seed: number): BufferGeometry {
  return mergePlantParts(
    [crown(jitteredBlob(1, 1, seed, [1, 0.7, 1], 0.16).translate(0, 0.6, 0), new Vector3(0, 0.4, 0))],
    0.2,
  );
}

export function bushGeometry(seed: number): BufferGeometry {
  const random = seededRandom(seed);
  const middle = new Vector3(0, 0.6, 0);
  return mergePlantParts(
    Array.from({ length: 4 }, (_, k) => {
      const blob = jitteredBlob(0.7 + 0.4 * random(), 1, seed + k, [1, 0.75, 1]);
      const x = (random() - 0.5) * 1.2;
      const y = 0.55 + 0.3 * random();
      return crown(blob.translate(x, y, (random() - 0.5) * 1.2), middle);
    }),
    0.2,
  );
}
