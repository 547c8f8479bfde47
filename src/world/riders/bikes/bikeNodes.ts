import { Bone, type Vector3 } from "three";
import { at } from "./bikeGeometry";

/** Where a bike's moving parts are, in the bike's space. */
interface BikePlaces {
  wheelF: Vector3;
  wheelR: Vector3;
  crank: Vector3;
  /** Places of the pedals, counted from the crank's axle, with the left arm straight up. */
  pedalL: Vector3;
  pedalR: Vector3;
  /** Top of the head tube and its angle in radians. Without it, the bar doesn't turn. */
  steer: { pivot: Vector3; angle: number } | undefined;
}

/** Creates the nodes that move on a bike. The fork hangs below a tilted node, so that steering is a turn about Y. */
export function bikeNodes({ wheelF, wheelR, crank, pedalL, pedalR, steer }: BikePlaces) {
  const root = node("bike");
  const steerTilt = node("bike-steer-axis", root, steer?.pivot);
  if (steer) steerTilt.rotation.x = steer.angle - Math.PI / 2;
  steerTilt.updateMatrix();
  const steerNode = node("bike-steer", steerTilt);
  const crankNode = node("bike-crank", root, crank);
  return {
    root,
    steerTilt,
    steer: steerNode,
    crank: crankNode,
    wheelF: steer
      ? node("bike-wheel-front", steerNode, wheelF.clone().applyMatrix4(steerTilt.matrix.clone().invert()))
      : node("bike-wheel-front", root, wheelF),
    wheelR: node("bike-wheel-rear", root, wheelR),
    pedalL: node("bike-pedal-left", crankNode, pedalL),
    pedalR: node("bike-pedal-right", crankNode, pedalR),
  };
}

function node(name: string, parent?: Bone, place: Vector3 = at(0, 0, 0)): Bone {
  const made = new Bone();
  made.name = name;
  made.position.copy(place);
  parent?.add(made);
  return made;
}
