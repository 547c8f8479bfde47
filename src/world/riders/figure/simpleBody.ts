import { BoxGeometry, type BufferGeometry, CylinderGeometry, SphereGeometry, Vector3 } from "three";
import type { RiderFigure } from "../../../core/settings";
import { cylinderBetween } from "../bikes/tubes";
import type { Piece } from "./jointedShape";
import { limb } from "./limbs";
import { simpleHelmet } from "./simpleHelmet";
import { simplePonytail } from "./simplePonytail";
import { shoe } from "./shoe";
import { torso } from "./torso";

/**
 * Places of neck and left shoulder, counted from the hips of somebody who leans forward by 49°, and lengths of the
 * limbs.
 */
export const bodyMeasures = {
  neck: new Vector3(0, 0.47, 0.51),
  shoulder: new Vector3(0.17, 0.365, 0.42),
  upperArm: 0.29,
  forearm: 0.28,
  thigh: 0.44,
  shank: 0.43,
};
const { neck } = bodyMeasures;
const headMiddle = new Vector3(0, 0.53, 0.56);

export type BodyJoint = "upper" | "head" | "upperArm" | "forearm" | "hand" | "thigh" | "shank" | "foot";

/** Builds a body in pieces for each joint. Limbs run along +Y from their joint. */
export function simpleBody(figure: RiderFigure): Record<BodyJoint, Piece[]> {
  const { upperArm, forearm, thigh, shank } = bodyMeasures;
  const spine = Math.atan2(0.42, 0.37);
  return {
    upper: [
      ...torso().map(({ geometry, paint }) => ({ geometry: geometry.rotateX(spine), paint })),
      {
        geometry: cylinderBetween(new Vector3(0, 0.38, 0.43), new Vector3(0, 0.5, 0.53), 0.053, 0.046, 14),
        paint: "skin",
      },
    ],
    head: [
      { geometry: skull().translate(...headMiddle.toArray()), paint: "skin" } satisfies Piece,
      ...simpleHelmet(headMiddle, false),
      ...(figure === "w" ? simplePonytail(headMiddle) : []),
    ].map((piece) => {
      piece.geometry.translate(-neck.x, -neck.y, -neck.z);
      return piece;
    }),
    upperArm: [
      limb(upperArm, 0.052, 0.04, "jersey", { at: 0.75, paint: "skin" }),
      { geometry: new CylinderGeometry(0.0455, 0.0465, 0.018, 16).translate(0, 0.75 * upperArm, 0), paint: "accent" },
    ],
    forearm: [limb(forearm, 0.038, 0.03, "skin")],
    hand: [ball(0.036, [1, 1.6, 0.85], [0, 0.042, 0], 0x22252a)],
    thigh: [limb(thigh, 0.078, 0.055, "shorts", { at: 0.8, paint: "skin" })],
    shank: [limb(shank, 0.051, 0.038, "skin", { at: 0.72, paint: 0xf4f4f4 })],
    foot: [...shoe(), { geometry: new BoxGeometry(0.08, 0.018, 0.06), paint: 0x1b1b1b, isShiny: true }],
  };
}

/** Builds a head, which is narrower and longer towards the chin. */
function skull(): BufferGeometry {
  const geometry = new SphereGeometry(0.1, 24, 18).scale(0.92, 1, 1.1);
  const { position } = geometry.attributes;
  for (let i = 0; i < position.count; i++) {
    const down = Math.max(0, -position.getY(i) / 0.1);
    const ahead = Math.max(0, position.getZ(i) / 0.11);
    position.setXYZ(
      i,
      position.getX(i) * (1 - 0.2 * down),
      position.getY(i) * (1 + 0.22 * ahead),
      position.getZ(i) + 0.022 * down * (1 - ahead * 0.4),
    );
  }
  return geometry;
}

function ball(
  radius: number,
  scale: [number, number, number],
  at: [number, number, number],
  paint: Piece["paint"],
): Piece {
  return { geometry: new SphereGeometry(radius, 16, 10).scale(...scale).translate(...at), paint };
}
