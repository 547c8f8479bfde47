import { BoxGeometry, CatmullRomCurve3, CylinderGeometry, TubeGeometry, Vector3 } from "three";
import { clamp } from "../../../core/numbers";
import { cylinderBetween } from "../bikes/tubes";
import { cutByPaint, type PaintedCell } from "./cutOut";
import { helmetShellPoint, inHelmetVent } from "./helmetShell";
import type { Piece } from "./jointedShape";
import type { Paint } from "./paints";
import { simpleGlasses } from "./simpleGlasses";

const cells = 36;
const corners = cells + 3;
const side = { from: -76, step: (2 * 76) / cells };
const along = { from: -128, step: (79 + 128) / cells };
const radians = Math.PI / 180;
const [rimPaint, darkPaint] = [0x26292e, 0x1b1d22];

/** A helmet with vents and glasses, for a head that is a plain ball. */
export function simpleHelmet(head: Vector3, hasStraps: boolean): Piece[] {
  const at = (x: number, y: number, z: number) => new Vector3(x, y, z).add(head);
  const cradle = new CatmullRomCurve3([
    at(0.072, -0.004, -0.05),
    at(0.05, -0.042, -0.09),
    at(0, -0.052, -0.104),
    at(-0.05, -0.042, -0.09),
    at(-0.072, -0.004, -0.05),
  ]);
  const dial = new CylinderGeometry(0.015, 0.016, 0.014, 12).rotateX(-Math.PI / 2);
  const light = new BoxGeometry(0.03, 0.008, 0.004);
  const pieces: Piece[] = [
    ...helmetShell(head),
    { geometry: new TubeGeometry(cradle, 12, 0.006, 5), paint: rimPaint },
    { geometry: dial.translate(...at(0, -0.05, -0.112).toArray()), paint: darkPaint },
    { geometry: light.translate(...at(0, -0.034, -0.117).toArray()), paint: 0xd23a2e },
    ...simpleGlasses(head, hasStraps ? 0.112 : 0.124),
    ...(hasStraps ? straps(head) : []),
  ];
  return pieces.map((piece) => ({ ...piece, isShiny: true }));
}

function helmetShell(head: Vector3): Piece[] {
  const positions: number[] = [];
  for (let row = -1; row <= cells + 1; row++) {
    for (let column = -1; column <= cells + 1; column++) {
      const [lateral, fore] = [angleAt(side, row), angleAt(along, column)];
      const isRim = row < 0 || row > cells || column < 0 || column > cells;
      const scale = isRim ? 0.9 : inHelmetVent(lateral, fore, side.step - 0.01, along.step / 2) ? 0.94 : 1;
      positions.push(...helmetShellPoint(lateral * radians, fore * radians, scale, head).toArray());
    }
  }
  const painted: PaintedCell[] = [];
  for (let row = 0; row < corners - 1; row++) {
    for (let column = 0; column < corners - 1; column++) {
      const corner = row * corners + column;
      const below = corner + corners;
      painted.push({
        paint: cellPaint(row - 1, column - 1),
        corners: [corner, corner + 1, below, below, corner + 1, below + 1],
      });
    }
  }
  return cutByPaint(positions, painted);
}

function angleAt({ from, step }: { from: number; step: number }, index: number): number {
  return from + clamp(index, 0, cells) * step + (index < 0 ? -2 : index > cells ? 2 : 0);
}

function cellPaint(row: number, column: number): Paint {
  if (row < 0 || row >= cells || column < 0 || column >= cells) return rimPaint;
  const [lateral, fore] = [side.from + (row + 0.5) * side.step, along.from + (column + 0.5) * along.step];
  if (inHelmetVent(lateral, fore)) return darkPaint;
  return fore < -104 || row === 0 || row === cells - 1 ? "stripe" : "helmet";
}

function straps(head: Vector3): Piece[] {
  const at = (x: number, y: number, z: number) => new Vector3(x, y, z).add(head);
  const strap = (from: Vector3, to: Vector3, radius: number): Piece => ({
    geometry: cylinderBetween(from, to, radius, radius, 4),
    paint: darkPaint,
  });
  const chin = (s: number) => at(s * 0.028, -0.152, 0.046);
  return [-1, 1]
    .flatMap((s): Piece[] => {
      const buckle = at(s * 0.078, -0.082, 0.004);
      const jaw = at(s * 0.062, -0.122, 0.03);
      const anchor = (elevation: number) => helmetShellPoint(s * 72 * radians, elevation * radians, 0.93, head);
      return [
        strap(anchor(30), buckle, 0.0032),
        strap(anchor(-62), buckle, 0.0032),
        strap(buckle, jaw, 0.0034),
        strap(jaw, chin(s), 0.0034),
        { geometry: new BoxGeometry(0.008, 0.012, 0.01).translate(...buckle.toArray()), paint: 0x6b7078 },
      ];
    })
    .concat(strap(chin(-1), chin(1), 0.0034));
}
