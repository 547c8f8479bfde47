import { BoxGeometry, type BufferGeometry, OctahedronGeometry, SphereGeometry } from "three";
import { surfaceKinds } from "../../files/models/surfaceKinds";
import { composeMatrix, paintGeometry, rodBetween } from "../eggs/eggShapes";
import { withSurface } from "../eggs/route/withSurface";

/** Chance, from 0 to 1. */
type Draw = () => number;

const wood = 0x8a6b4a;
const greens = [0x5e8c3a, 0x7ba146, 0x49763a, 0x8fa552, 0x7a4a5c] as const;
const soil = 0x4a3828;

const box = (
  w: number,
  h: number,
  d: number,
  colour: number,
  x: number,
  y: number,
  z: number,
  turned = 0,
): BufferGeometry => paintGeometry(new BoxGeometry(w, h, d), colour, composeMatrix(x, y, z, 0, turned));
const pick = <T>(list: readonly T[], draw: Draw): T =>
  list[Math.min(list.length - 1, Math.floor(draw() * list.length))];

/** Three beds within boards: rows of salad and cabbage, and beans that climb their poles. */
export function kitchenGarden(draw: Draw): BufferGeometry[] {
  return [-1.7, 0, 1.7].flatMap((x, bed) => {
    const frame = withSurface(box(1.25, 0.5, 3.4, wood, x, 0.02, 0), surfaceKinds.holz);
    const earth = withSurface(box(1.1, 0.06, 3.25, soil, x, 0.27, 0), surfaceKinds.putz);
    return [frame, earth, ...(bed === 1 ? beans(x, draw) : rows(x, draw))];
  });
}

function rows(x: number, draw: Draw): BufferGeometry[] {
  const colour = pick(greens, draw);
  return [-0.28, 0.28].flatMap((across) =>
    Array.from({ length: 7 }, (_, k) => {
      const size = 0.17 + 0.07 * draw();
      // Half a ball: below the earth nobody sees it.
      return paintGeometry(
        new SphereGeometry(size, 6, 2, 0, 2 * Math.PI, 0, Math.PI / 2),
        colour,
        composeMatrix(x + across, 0.29, -1.4 + 0.46 * k, 0, 3 * draw(), 0, 1, 1.2, 1),
      );
    }),
  );
}

function beans(x: number, draw: Draw): BufferGeometry[] {
  return [-1.15, 0, 1.15].flatMap((z) => {
    const poles = [0, 1, 2].map((k) => {
      const [outX, outZ] = [0.34 * Math.cos(2.1 * k), 0.34 * Math.sin(2.1 * k)];
      return rodBetween([x + outX, 0.2, z + outZ], [x - 0.2 * outX, 2.2, z - 0.2 * outZ], 0.018, wood, 3);
    });
    // The higher up the poles, the fewer leaves there are.
    const leaves = Array.from({ length: 22 }, () => {
      const up = draw() ** 1.3;
      const [turn, outM] = [2 * Math.PI * draw(), 0.34 * (1 - 0.75 * up)];
      return paintGeometry(
        new OctahedronGeometry(0.1 + 0.12 * draw() * (1.2 - up)),
        pick(greens.slice(0, 3), draw),
        composeMatrix(
          x + outM * Math.cos(turn),
          0.4 + 1.65 * up,
          z + outM * Math.sin(turn),
          3 * draw(),
          3 * draw(),
          0,
          1,
          0.7,
          1.2,
        ),
      );
    });
    return [...poles, ...leaves];
  });
}

export function swing(draw: Draw): BufferGeometry[] {
  const [halfM, topM] = [1.25, 2.2];
  const swungM = 0.5 * (draw() - 0.5);
  const frame = [-halfM, halfM].flatMap((x) =>
    [-0.8, 0.8].map((z) => rodBetween([x, -0.3, 1.1 * z], [x, topM, 0], 0.05, 0xb5483e, 5)),
  );
  const ropes = [-0.24, 0.24].map((x) => rodBetween([x, topM, 0], [x, 0.5, swungM], 0.015, 0xcfc8b4, 3));
  return [
    ...frame,
    rodBetween([-halfM - 0.1, topM, 0], [halfM + 0.1, topM, 0], 0.055, 0xb5483e, 5),
    ...ropes,
    box(0.62, 0.05, 0.24, wood, 0, 0.48, swungM),
  ];
}
