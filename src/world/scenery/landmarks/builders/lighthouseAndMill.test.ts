import { Box3, type Group, Mesh, type Object3D, Vector3 } from "three";
import { expect, it } from "vitest";
import { whole } from "../../../../core/steps";
import { disposeGeometries } from "../../../mesh/disposeGeometries";
import type { PlacedLandmark } from "../siting/placedLandmark";
import { buildLighthouse } from "./lighthouse";
import { buildWindmill } from "./windmill";
import type { LandmarkBuilder, LandmarkLevel } from "./landmarkBuilder";

/** Ground that falls away on one side, as at the edge of a cliff. */
const groundAt = (x: number): number => (x > 4 ? -0.9 * (x - 4) : 0);

function modelOf(build: LandmarkBuilder, level: LandmarkLevel): Group {
  return whole(build({ placement: {} as PlacedLandmark, level, groundAt }));
}

/** Box around all that is solid. */
function outline(model: Group): Box3 {
  model.updateMatrixWorld(true);
  const box = new Box3();
  model.traverse((part) => {
    if (part instanceof Mesh && !part.material.transparent) box.union(new Box3().setFromObject(part));
  });
  return box;
}

it.each([
  {
    name: "lighthouse",
    build: buildLighthouse,
    topM: 27.4,
    edgeM: 11.5,
    turning: "leuchtturm-strahl",
    heightM: 23.25,
    fullTurnS: (2 * Math.PI) / 0.9,
  },
  {
    name: "windmill",
    build: buildWindmill,
    topM: 27.5,
    edgeM: 4.7,
    turning: "windmuehle-rotor",
    heightM: 16.4,
    fullTurnS: (2 * Math.PI) / 0.55,
  },
])(
  "has a $name that looks the same from afar, stands in the ground and turns",
  ({ build, topM, edgeM, turning, heightM, fullTurnS }) => {
    const [low, high] = (["low", "high"] as const).map((level) => modelOf(build, level));
    const [far, near] = [low, high].map(outline);
    expect(far.max.distanceTo(near.max)).toBeLessThan(0.5);
    expect(Math.abs(near.max.y - topM)).toBeLessThan(0.15);
    expect(near.min.y).toBeLessThan(groundAt(edgeM));
    for (const model of [low, high]) {
      const turns = model.getObjectByName(turning)!;
      expect(turns.position.y).toBe(heightM);
      const tip = tipOf(turns);
      const at = (timeS: number) => {
        model.userData.tick(timeS);
        model.updateMatrixWorld(true);
        return tip.localToWorld(new Vector3(5, 0, 0));
      };
      const start = at(0);
      expect(at(fullTurnS / 2).distanceTo(start)).toBeCloseTo(10, 3);
      expect(at(fullTurnS).distanceTo(start)).toBeCloseTo(0, 3);
      disposeGeometries(model);
    }
  },
);

/** Finds the first innermost part of an object, to follow a point on it. */
function tipOf(object: Object3D): Object3D {
  let part = object;
  while (part.children.length > 0) part = part.children[0];
  return part;
}
