import { BoxGeometry, CylinderGeometry, MathUtils, Matrix4, Quaternion, Vector3 } from "three";
import { linearColour, type LinearColour, mixColours, scaleColour } from "../../../core/colour";
import { helmetShellPoint } from "../figure/helmetShell";
import { type KitColors, lightness } from "../kitColors";
import { buildHelmetStraps } from "./helmetStraps";
import { accentFrom, backEnd, bandWidth, frontEnd, helmetGrid, inVent, lateralEnd, ventWarp } from "./helmetGrid";
import { lineThrough, tubeAlongCurve } from "./sweeps";
import { type FourCorners, TriBuilder } from "./triBuilder";

const [floorScale, linerScale] = [0.905, 0.88];
const rimDegrees = 1.6;
const lampAt = -108 * MathUtils.DEG2RAD;
const [ventFloor, inside, dialBody, dialRidge, lamp] = [0x15171b, 0x2b2e34, 0x15171b, 0x2a2d33, 0xc8231c].map(
  linearColour,
);

/** Place on the shell, in degrees. */
interface Place {
  lateral: number;
  elevation: number;
}

export interface HelmetOptions {
  isHigh: boolean;
  hasStraps: boolean;
}

/** A road helmet around the middle of a head. Only the fine one has vents and whatever is smaller than a finger. */
export function buildHelmet(
  builder: TriBuilder,
  kit: KitColors,
  head: Vector3,
  { isHigh, hasStraps }: HelmetOptions,
): void {
  const { laterals, elevations } = helmetGrid(isHigh);
  const bandScale = isHigh ? 0.986 : 1;
  const [shell, accent] = [linearColour(kit.helmet), linearColour(kit.helmetAccent)];
  const band =
    lightness(kit.helmet) > 0.25
      ? mixColours(shell, linearColour(0x1d2024), 0.45)
      : mixColours(shell, linearColour(0x8a9099), 0.3);

  const point = ({ lateral, elevation }: Place, scale: number) =>
    helmetShellPoint(lateral * MathUtils.DEG2RAD, elevation * MathUtils.DEG2RAD, scale, head);
  const normal = ({ lateral, elevation }: Place) =>
    helmetShellNormal(lateral * MathUtils.DEG2RAD, elevation * MathUtils.DEG2RAD, head);

  const grid = laterals.map((lateral) =>
    elevations.map((elevation) => {
      const at: Place = { lateral: isHigh ? ventWarp(lateral, elevation) : lateral, elevation };
      return { at, normal: normal(at) };
    }),
  );
  const cells = laterals.slice(1).map((end, i) =>
    elevations.slice(1).map((front, j) => {
      const [lateral, elevation] = [(laterals[i] + end) / 2, (elevations[j] + front) / 2];
      const isVent = isHigh && inVent(lateral, elevation);
      const isBand =
        lateralEnd - Math.abs(lateral) < bandWidth ||
        elevation - backEnd < bandWidth ||
        frontEnd - elevation < bandWidth;
      return {
        middle: { lateral, elevation },
        isVent,
        scale: isVent ? floorScale : isBand ? bandScale : 1,
        colour: isVent ? ventFloor : elevation < accentFrom ? accent : isBand ? band : shell,
      };
    }),
  );
  for (const [i, column] of cells.entries()) {
    for (const [j, { middle, isVent, scale, colour }] of column.entries()) {
      const corners = [grid[i][j], grid[i + 1][j], grid[i + 1][j + 1], grid[i][j + 1]];
      builder.quad(
        corners.map(({ at }) => point(at, scale)) as unknown as FourCorners,
        corners.map((corner) => corner.normal) as unknown as FourCorners,
        colour,
      );
      if (!isHigh) continue;
      for (const [edge, beside] of [column[j - 1], cells[i + 1]?.[j], column[j + 1], cells[i - 1]?.[j]].entries()) {
        if (!beside || beside.scale <= scale) continue;
        const [from, to] = [corners[edge].at, corners[(edge + 1) % 4].at];
        const [a, b] = [point(from, beside.scale), point(to, beside.scale)];
        const towards = point(middle, scale).sub(a.clone().lerp(b, 0.5)).normalize();
        builder.quad(
          [a, b, point(to, scale), point(from, scale)],
          towards,
          isVent ? inside : scaleColour(beside.colour, 0.8),
        );
      }
    }
  }

  const [lastLateral, lastElevation] = [laterals.length - 1, elevations.length - 1];
  const rim = outline(lastLateral, lastElevation).map(([i, j]) => {
    const { at, normal: out } = grid[i][j];
    const beyond = {
      lateral: at.lateral + rimDegrees * outwards(i, lastLateral),
      elevation: at.elevation + rimDegrees * outwards(j, lastElevation),
    };
    return {
      shell: point(at, bandScale),
      lip: point(beyond, bandScale - 0.012),
      liner: point(beyond, linerScale),
      normals: [out, normal(beyond)] as const,
      colour: cells[Math.min(i, lastLateral - 1)][Math.min(j, lastElevation - 1)].colour,
    };
  });
  for (const [k, from] of rim.entries()) {
    const to = rim[(k + 1) % rim.length];
    builder.quad(
      [from.shell, to.shell, to.lip, from.lip],
      [from.normals[0], to.normals[0], to.normals[1], from.normals[1]],
      from.colour,
    );
    builder.quad([from.lip, to.lip, to.liner, from.liner], from.lip.clone().sub(from.shell).normalize(), inside);
  }

  const [columns, rows] = isHigh ? [8, 10] : [3, 4];
  const liner = (i: number, j: number): Place => ({
    lateral: MathUtils.lerp(-lateralEnd - rimDegrees, lateralEnd + rimDegrees, i / columns),
    elevation: MathUtils.lerp(backEnd - rimDegrees, frontEnd + rimDegrees, j / rows),
  });
  for (let i = 0; i < columns; i++) {
    for (let j = 0; j < rows; j++) {
      const corners = [liner(i, j), liner(i + 1, j), liner(i + 1, j + 1), liner(i, j + 1)];
      builder.quad(
        corners.map((corner) => point(corner, linerScale)) as unknown as FourCorners,
        corners.map((corner) => normal(corner).negate()) as unknown as FourCorners,
        inside,
      );
    }
  }
  if (!isHigh) return;
  addFittings(builder, head, accent);
  if (hasStraps) buildHelmetStraps(builder, head);
}

const outwards = (line: number, last: number) => (line === 0 ? -1 : line === last ? 1 : 0);

/** Corners of the grid's edge, each once: along the front, down the last column, back and up again. */
function outline(lastLateral: number, lastElevation: number): [i: number, j: number][] {
  return [
    ...Array.from({ length: lastLateral }, (_, i): [number, number] => [i, lastElevation]),
    ...Array.from({ length: lastElevation }, (_, j): [number, number] => [lastLateral, lastElevation - j]),
    ...Array.from({ length: lastLateral }, (_, i): [number, number] => [lastLateral - i, 0]),
    ...Array.from({ length: lastElevation }, (_, j): [number, number] => [0, j]),
  ];
}

function helmetShellNormal(lateral: number, elevation: number, head: Vector3): Vector3 {
  const step = 0.003;
  const across = helmetShellPoint(lateral + step, elevation, 1, head).sub(
    helmetShellPoint(lateral - step, elevation, 1, head),
  );
  const along = helmetShellPoint(lateral, elevation + step, 1, head).sub(
    helmetShellPoint(lateral, elevation - step, 1, head),
  );
  const normal = across.cross(along).normalize();
  const out = helmetShellPoint(lateral, elevation, 1, head)
    .sub(head)
    .sub(new Vector3(0, 0.012, -0.008));
  return normal.dot(out) < 0 ? normal.negate() : normal;
}

/** Adds what holds the helmet at the back of the head, and the lamp above. */
function addFittings(builder: TriBuilder, head: Vector3, accent: LinearColour): void {
  const band = lineThrough(
    head,
    [0.074, -0.002, -0.05],
    [0.052, -0.042, -0.09],
    [0, -0.053, -0.105],
    [-0.052, -0.042, -0.09],
    [-0.074, -0.002, -0.05],
  );
  tubeAlongCurve(builder, band, { segments: 12, sides: 4, radius: 0.0055, colour: inside });
  for (const s of [-1, 1]) {
    const arm = lineThrough(head, [s * 0.05, -0.043, -0.09], [s * 0.048, -0.02, -0.1], [s * 0.045, 0.004, -0.106]);
    tubeAlongCurve(builder, arm, { segments: 4, sides: 4, radius: 0.0042, colour: inside });
  }
  const dial = new TriBuilder();
  dial.addGeometry(new CylinderGeometry(0.0145, 0.0155, 0.011, 18), dialBody);
  for (let k = 0; k < 14; k++)
    dial.addGeometry(
      new BoxGeometry(0.0035, 0.012, 0.004).translate(0, 0, 0.0155).rotateY((k / 14) * 2 * Math.PI),
      dialRidge,
    );
  dial.addGeometry(new CylinderGeometry(0.006, 0.006, 0.003, 18).translate(0, 0.0065, 0), accent);
  builder.addGeometry(
    dial
      .build()
      .applyMatrix4(new Matrix4().makeRotationX(-Math.PI / 2).setPosition(head.x, head.y - 0.05, head.z - 0.113)),
  );
  // The lamp sits out on the shell, where it is seen.
  const out = helmetShellNormal(0, lampAt, head);
  const light = new BoxGeometry(0.028, 0.0065, 0.004).applyQuaternion(
    new Quaternion().setFromUnitVectors(new Vector3(0, 0, -1), out),
  );
  const { x, y, z } = helmetShellPoint(0, lampAt, 1, head).addScaledVector(out, 0.001);
  builder.addGeometry(light.translate(x, y, z), lamp);
}
