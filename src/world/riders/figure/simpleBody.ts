import { BoxGeometry, CylinderGeometry, SphereGeometry, Vector3 } from "three";
import { cylinderBetween } from "../bikes/tubes";
import type { RiderFigure } from "../namePicks";
import type { Piece } from "./jointedShape";
import { limb } from "./limbs";
import { simpleHelmet } from "./simpleHelmet";
import { simplePonytail } from "./simplePonytail";
import { shoe } from "./shoe";
import { torso } from "./torso";

/** Of a rider who sits on the classic bike with the hands on the hoods. The shoulder is the left one. */
export const bodyPoints = {
  pelvis: new Vector3(0, 1.03, -0.25), neck: new Vector3(0, 1.5, 0.26), shoulder: new Vector3(0.17, 1.395, 0.17),
  upperArm: 0.29, forearm: 0.28, thigh: 0.44, shank: 0.43,
};
const { pelvis, neck } = bodyPoints;
const headMiddle = new Vector3(0, 1.56, 0.31);

export type BodyJoint = "upper" | "head" | "upperArm" | "forearm" | "hand" | "thigh" | "shank" | "foot";

/** Limbs run along +Y from their joint. */
export function simpleBody(figure: RiderFigure): Record<BodyJoint, Piece[]> {
  const { upperArm, forearm, thigh, shank } = bodyPoints;
  const spine = Math.atan2(0.17 - pelvis.z, 1.4 - pelvis.y);
  return {
    upper: [
      ...torso().map(({ geometry, paint }) => ({ geometry: geometry.rotateX(spine), paint })),
      hungOn(pelvis, { geometry: cylinderBetween(new Vector3(0, 1.41, 0.18), new Vector3(0, 1.53, 0.28), 0.053, 0.046, 14), paint: "skin" }),
    ],
    head: [
      ball(0.1, [0.92, 1, 1.1], [0, 1.56, 0.31], "skin"),
      ball(0.055, [0.95, 0.75, 0.95], [0, 1.492, 0.336], "skin"),
      ...simpleHelmet(headMiddle, false),
      ...figure === "w" ? simplePonytail(headMiddle) : [],
    ].map((piece) => hungOn(neck, piece)),
    upperArm: [
      limb(upperArm, 0.052, 0.04, "jersey", { at: 0.75, paint: "skin" }),
      { geometry: new CylinderGeometry(0.0455, 0.0465, 0.018, 16).translate(0, 0.75 * upperArm, 0), paint: "accent" },
    ],
    forearm: [limb(forearm, 0.038, 0.03, "skin")],
    hand: [ball(0.038, [1, 0.9, 1.3], [0, 0, 0], 0x22252A)],
    thigh: [limb(thigh, 0.078, 0.055, "shorts", { at: 0.8, paint: "skin" })],
    shank: [limb(shank, 0.051, 0.038, "skin", { at: 0.72, paint: 0xF4F4F4 })],
    foot: [...shoe(), { geometry: new BoxGeometry(0.08, 0.018, 0.06), paint: 0x1B1B1B, isShiny: true }],
  };
}

const hungOn = (joint: Vector3, piece: Piece): Piece => {
  piece.geometry.translate(-joint.x, -joint.y, -joint.z);
  return piece;
};

function ball(radius: number, scale: [number, number, number], at: [number, number, number], paint: Piece["paint"]): Piece {
  return { geometry: new SphereGeometry(radius, 20, 14).scale(...scale).translate(...at), paint };
}
