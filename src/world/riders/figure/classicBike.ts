import { BoxGeometry, type BufferGeometry, CylinderGeometry, SphereGeometry, TorusGeometry, Vector3 } from "three";
import { cylinderBetween } from "../bikes/tubes";
import { resetBikeFit } from "./bikeFit";
import type { Piece } from "./jointedShape";
import type { Paint } from "./paints";
import type { SimpleBike } from "./simpleBike";
import { simpleWheel } from "./simpleWheel";

const point = (x: number, y: number, z: number) => new Vector3(x, y, z);

const wheelRear = point(0, 0.336, -0.5);
const wheelFront = point(0, 0.336, 0.5);
const crank = point(0, 0.275, -0.08);
const seatTop = point(0, 0.79, -0.25);
const headTop = point(0, 0.84, 0.36);
const headBottom = point(0, 0.68, 0.41);
const [black, dark, grip] = [0x15171a, 0x2a2c30, 0x1b1b1b];

/** A road bike of round tubes. */
export const classicBike: SimpleBike = {
  wheelRear,
  wheelFront,
  wheelRadius: 0.336,
  steer: { origin: headTop, dir: headTop.clone().sub(headBottom).normalize() },
  fit: resetBikeFit(),
  pieces: () => ({
    frame: frame(),
    steer: forkAndBar(),
    wheelRear: simpleWheel(),
    wheelFront: simpleWheel(),
    crank: crankset(),
  }),
};

const shiny = (geometry: BufferGeometry, paint: Paint): Piece => ({ geometry, paint, isShiny: true });
const box = (width: number, height: number, depth: number, x: number, y: number, z: number) =>
  new BoxGeometry(width, height, depth).translate(x, y, z);
const across = (radius: number, length: number) =>
  new CylinderGeometry(radius, radius, length, 12).rotateZ(Math.PI / 2);

const tube = (from: Vector3, to: Vector3, fromRadius: number, toRadius = fromRadius, paint: Paint = "frame") =>
  shiny(cylinderBetween(from, to, fromRadius, toRadius, 10), paint);
const beside = (middle: Vector3, x: number) => middle.clone().setX(x);

function frame(): Piece[] {
  return [
    tube(seatTop, headTop, 0.019, 0.017),
    tube(crank, headBottom, 0.025, 0.021),
    tube(crank, point(0, 0.81, -0.25), 0.02, 0.017),
    tube(headBottom, headTop, 0.026, 0.024),
    tube(seatTop, point(0, 0.95, -0.28), 0.014, 0.014, dark),
    shiny(across(0.05, 0.012).translate(-0.075, 0.336, -0.5), 0x8a8f96),
    shiny(new SphereGeometry(0.075, 20, 12).scale(1, 0.32, 2).translate(0, 0.975, -0.26), black),
    // The chain, from the ring to the cassette.
    tube(point(-0.075, 0.374, -0.08), point(-0.075, 0.385, -0.5), 0.004, 0.004, 0x6f7378),
    tube(point(-0.075, 0.176, -0.08), point(-0.075, 0.287, -0.5), 0.004, 0.004, 0x6f7378),
    ...[-1, 1].flatMap((s) => [
      tube(beside(crank, 0.055 * s), beside(wheelRear, 0.065 * s), 0.012, 0.009),
      tube(beside(seatTop, 0.035 * s), beside(wheelRear, 0.065 * s), 0.01, 0.008),
    ]),
  ];
}

function forkAndBar(): Piece[] {
  const pieces = [
    tube(headTop, point(0, 0.9, 0.46), 0.016, 0.016, dark),
    shiny(across(0.013, 0.42).translate(0, 0.9, 0.47), dark),
    ...[-1, 1].flatMap((s) => [
      tube(beside(headBottom, 0.045 * s), beside(wheelFront, 0.05 * s), 0.013, 0.009),
      // The open side of the drops looks back to the rider.
      shiny(
        new TorusGeometry(0.075, 0.012, 8, 16, Math.PI)
          .rotateZ(-Math.PI / 2)
          .rotateY(-Math.PI / 2)
          .translate(0.2 * s, 0.83, 0.5),
        dark,
      ),
      tube(point(0.2 * s, 0.902, 0.48), point(0.2 * s, 0.938, 0.56), 0.017, 0.016, grip),
      shiny(new SphereGeometry(0.017, 10, 8).translate(0.2 * s, 0.942, 0.56), grip),
      tube(point(0.2 * s, 0.935, 0.568), point(0.2 * s, 0.82, 0.592), 0.006, 0.005, 0x8a8f96),
    ]),
  ];
  for (const { geometry } of pieces) geometry.translate(-headTop.x, -headTop.y, -headTop.z);
  return pieces;
}

/** The left arm points up. Pedals hang on the feet, to stay level. */
function crankset(): Piece[] {
  const [metal, arm] = [0x8a8f96, 0x2b2e33];
  const spider = Array.from({ length: 5 }, (_, k) => {
    const angle = k * 0.4 * Math.PI;
    return shiny(
      cylinderBetween(
        point(-0.072, 0, 0),
        point(-0.072, 0.095 * Math.sin(angle), 0.095 * Math.cos(angle)),
        0.006,
        0.005,
      ),
      arm,
    );
  });
  return [
    shiny(new TorusGeometry(0.1, 0.006, 6, 40).rotateY(Math.PI / 2).translate(-0.075, 0, 0), 0x4a4e55),
    ...spider,
    shiny(across(0.02, 0.19), metal),
    ...[-1, 1].map((s) => shiny(box(0.016, 0.2, 0.03, 0.085 * s, 0.085 * s, 0), arm)),
  ];
}
