import { BoxGeometry, type BufferGeometry, CapsuleGeometry, CylinderGeometry, SphereGeometry, Vector3 } from "three";
import { clamp } from "../../../core/numbers";
import { cylinderBetween } from "../bikes/tubes";
import type { RiderFigure } from "../namePicks";
import type { Piece } from "./jointedShape";
import { limbGeometry } from "./limbs";
import { simpleHelmet } from "./simpleHelmet";
import { simplePonytail } from "./simplePonytail";

/** Of a rider who sits on the classic bike with the hands on the hoods. The side is that of the left arm and leg. */
export const bodyPoints = {
  pelvis: new Vector3(0, 0.985, -0.25), neck: new Vector3(0, 1.5, 0.26), shoulder: new Vector3(0.19, 1.4, 0.17),
  upperArm: 0.29, forearm: 0.28, thigh: 0.44, shank: 0.43,
};
const { pelvis, neck } = bodyPoints;
const chest = new Vector3(0, 1.4, 0.17);
const headMiddle = new Vector3(0, 1.56, 0.31);

export type BodyJoint = "upper" | "head" | "upperArm" | "forearm" | "hand" | "thigh" | "shank" | "foot";

/** Limbs run along +Y from their joint. */
export function simpleBody(figure: RiderFigure): Record<BodyJoint, Piece[]> {
  const { upperArm, forearm, thigh, shank } = bodyPoints;
  return {
    upper: [...torso(), ball(0.15, [1.15, 0.8, 1.05], [0, 1.005, -0.26], "shorts"), { geometry: cylinderBetween(new Vector3(0, 1.42, 0.19), new Vector3(0, 1.52, 0.27), 0.05, 0.045, 14), paint: "skin" } satisfies Piece]
      .map((piece) => hungOn(pelvis, piece)),
    head: [
      ball(0.1, [0.92, 1, 1.1], [0, 1.56, 0.31], "skin"),
      ...simpleHelmet(headMiddle, false),
      ...figure === "w" ? simplePonytail(headMiddle) : [],
    ].map((piece) => hungOn(neck, piece)),
    upperArm: [
      { geometry: limbGeometry(upperArm, 0.048, 0.042), paint: "jersey" },
      ball(0.06, [1, 0.8, 1], [0, 0, 0], "jersey"),
      { geometry: limbGeometry(0.035, 0.05, 0.05).scale(1, 0.2, 1).translate(0, 0.72 * upperArm, 0), paint: "accent" },
    ],
    forearm: [{ geometry: limbGeometry(forearm, 0.04, 0.032), paint: "skin" }],
    hand: [ball(0.038, [1, 0.9, 1.3], [0, 0, 0], 0x22252A)],
    thigh: [{ geometry: limbGeometry(thigh, 0.075, 0.058), paint: "shorts" }],
    shank: [{ geometry: limbGeometry(shank, 0.052, 0.04), paint: "skin" }],
    foot: [
      { geometry: new BoxGeometry(0.085, 0.07, 0.27).translate(0, 0, 0.05), paint: "shoes" },
      { geometry: new CylinderGeometry(0.043, 0.04, 0.09, 14).translate(0, 0.05, -0.04), paint: 0xF4F4F4 },
    ],
  };
}

const hungOn = (joint: Vector3, piece: Piece): Piece => {
  piece.geometry.translate(-joint.x, -joint.y, -joint.z);
  return piece;
};

function ball(radius: number, scale: [number, number, number], at: [number, number, number], paint: Piece["paint"]): Piece {
  return { geometry: new SphereGeometry(radius, 20, 14).scale(...scale).translate(...at), paint };
}

/** Broad at the shoulders, with a band of the second colour from neck to waist. */
function torso(): Piece[] {
  const length = chest.distanceTo(pelvis);
  const jersey = new CapsuleGeometry(0.135, length - 0.12, 8, 28, 6).scale(1.28, 1, 0.82);
  eachVertex(jersey, (x, y) => x * (0.85 + 0.25 * clamp(y / length + 0.5, 0, 1)));
  const band = new CapsuleGeometry(0.137, length - 0.14, 8, 48).scale(1.3, 1, 0.84).translate(0, 0, 0.004);
  eachVertex(band, (x) => clamp(x, -0.045, 0.045));
  const [tilt, middle] = [Math.atan2(chest.z - pelvis.z, chest.y - pelvis.y), chest.clone().lerp(pelvis, 0.5)];
  return [[jersey, "jersey"] as const, [band, "accent"] as const].map(([geometry, paint]) =>
    ({ geometry: geometry.rotateX(tilt).translate(middle.x, middle.y, middle.z), paint }));
}

function eachVertex({ attributes: { position } }: BufferGeometry, newX: (x: number, y: number) => number): void {
  for (let i = 0; i < position.count; i++) position.setX(i, newX(position.getX(i), position.getY(i)));
}
