import { BoxGeometry, type BufferGeometry, CapsuleGeometry, ConeGeometry, CylinderGeometry } from "three";
import { ball, composeMatrix, paintGeometry } from "./eggShapes";

const skin = 0xF1C3A0;

/** A garden gnome, 6.7 m tall, who looks along z. Adds its painted shapes to a list. */
export function buildGnomeFigure(list: BufferGeometry[], coat: number, hat: number): void {
  list.push(
    ...[-1, 1].flatMap((side) => [ball(0x3B2A1C, [0.45, 0.3, 0.7], [0.45 * side, 0.25, 0.4]), ball(0x1B1B1F, 0.09, [0.3 * side, 4.05, 0.74])]),
    paintGeometry(new CylinderGeometry(0.85, 1.35, 2.6, 20), coat, composeMatrix(0, 1.75, 0)),
    paintGeometry(new CylinderGeometry(1.06, 1.08, 0.26, 20), 0x1D1D1D, composeMatrix(0, 2.15, 0)),
    paintGeometry(new BoxGeometry(0.38, 0.32, 0.1), 0xD9B13B, composeMatrix(0, 2.15, 1.07)),
    ball(skin, 0.85, [0, 3.75, 0], undefined, [20, 14]),
    paintGeometry(new ConeGeometry(0.85, 1.9, 18), 0xF4F4F0, composeMatrix(0, 2.85, 0.42, Math.PI)),
    ball(0xE58D72, 0.24, [0, 3.8, 0.85]),
    paintGeometry(new ConeGeometry(0.95, 2.6, 20), hat, composeMatrix(0, 5.4, -0.1, 0, 0, 0.12)),
    paintGeometry(new CapsuleGeometry(0.28, 1.2), coat, composeMatrix(-1.15, 2.5, 0.1, 0, 0, -0.25)),
    ball(skin, 0.3, [-1.35, 1.75, 0.15]),
    paintGeometry(new CapsuleGeometry(0.28, 1), coat, composeMatrix(1.1, 2.55, 0.35, 0.6, 0, 0.25)),
    ball(skin, 0.3, [1.4, 2.05, 0.75]),
  );
}
