import { BoxGeometry, type BufferGeometry, CapsuleGeometry, ConeGeometry, CylinderGeometry } from "three";
import { ball, composeMatrix, paintGeometry } from "./eggShapes";

const skin = 0xf1c3a0;

/** A garden gnome, 6.7 m tall, who looks along z. Adds its painted shapes to a list. */
export function buildGnomeFigure(list: BufferGeometry[], coat: number, hat: number): void {
  list.push(
    ...[-1, 1].flatMap((side) => [
      ball(0x3b2a1c, [0.45, 0.3, 0.7], [0.45 * side, 0.25, 0.4]),
      ball(0x1b1b1f, 0.09, [0.3 * side, 4.05, 0.74]),
    ]),
    paintGeometry(new CylinderGeometry(0.85, 1.35, 2.6, 20), coat, composeMatrix(0, 1.75, 0)),
    paintGeometry(new CylinderGeometry(1.06, 1.08, 0.26, 20), 0x1d1d1d, composeMatrix(0, 2.15, 0)),
    paintGeometry(new BoxGeometry(0.38, 0.32, 0.1), 0xd9b13b, composeMatrix(0, 2.15, 1.07)),
    ball(skin, 0.85, [0, 3.75, 0], undefined, [20, 14]),
    paintGeometry(new ConeGeometry(0.85, 1.9, 18), 0xf4f4f0, composeMatrix(0, 2.85, 0.42, Math.PI)),
    ball(0xe58d72, 0.24, [0, 3.8, 0.85]),
    paintGeometry(new ConeGeometry(0.95, 2.6, 20), hat, composeMatrix(0, 5.4, -0.1, 0, 0, 0.12)),
    paintGeometry(new CapsuleGeometry(0.28, 1.2), coat, composeMatrix(-1.15, 2.5, 0.1, 0, 0, -0.25)),
    ball(skin, 0.3, [-1.35, 1.75, 0.15]),
    paintGeometry(new CapsuleGeometry(0.28, 1), coat, composeMatrix(1.1, 2.55, 0.35, 0.6, 0, 0.25)),
    ball(skin, 0.3, [1.4, 2.05, 0.75]),
  );
}
