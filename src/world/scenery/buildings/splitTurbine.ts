import { type BufferGeometry, Vector3 } from "three";
import { modelGeometry } from "../../files/models/modelGeometry";
import type { WorldModel } from "../../files/models/worldModel";

/** A windmill in two shapes, of which one turns. They belong to the caller. */
export interface TurbineParts {
  rest: BufferGeometry;
  /** With its hub on the origin. */
  rotor: BufferGeometry;
  hub: Vector3;
}

/** Splits a turbine's model. Undefined if it has no rotor, or nothing else. */
export function splitTurbineModel(model: WorldModel, heightM: number): TurbineParts | undefined {
  const isRotor = ({ name }: { name: string }) => /rotor/i.test(name);
  const [turning, still] = [model.parts.filter(isRotor), model.parts.filter((part) => !isRotor(part))];
  if (turning.length === 0 || still.length === 0) return undefined;
  const shape = (parts: typeof turning) => modelGeometry({ ...model, parts }, { height: heightM, leaf: () => false });
  const rotor = shape(turning);
  const { position } = rotor.attributes;
  const hub = new Vector3();
  const point = new Vector3();
  for (let i = 0; i < position.count; i++) hub.add(point.fromBufferAttribute(position, i));
  hub.divideScalar(Math.max(1, position.count));
  rotor.translate(-hub.x, -hub.y, -hub.z);
  return { rest: shape(still), rotor, hub };
}
