import { Matrix4 } from "three";
import type { Steps } from "../../../core/steps";
import { floatingPlace } from "../placement/floatingPlace";
import type { PlacedAfloat } from "../placement/placed";
import type { DecorKit } from "./decorKit";
import type { EggSink } from "./eggSink";

/** Radians to each side by which a boat turns around its mooring, for each metre that it may drift. */
const swing = 0.12;

/** One mesh for each kind of boat and buoy, and what keeps them moving. */
export function* buildFloating(
  kit: DecorKit,
  afloat: readonly PlacedAfloat[],
  { group, owned, animators }: Pick<EggSink, "group" | "owned" | "animators">,
): Steps {
  const place = new Matrix4();
  for (const name of new Set(afloat.map((thing) => thing.name))) {
    const geometry = kit.geometry(name);
    if (!geometry) continue;
    const things = afloat.filter((thing) => thing.name === name);
    const mesh = owned.own(kit.many(geometry, things.length));
    const update = (timeS: number) => {
      for (let i = 0; i < things.length; i++) {
        const { driftM, yaw, z } = things[i];
        mesh.setMatrixAt(
          i,
          floatingPlace(
            place,
            things[i],
            yaw + swing * driftM * Math.sin(0.06 * timeS + z),
            group.position,
            driftM,
            timeS,
            i,
          ),
        );
      }
      mesh.instanceMatrix.needsUpdate = true;
    };
    update(0);
    mesh.computeBoundingSphere();
    mesh.boundingSphere!.radius += 2 * Math.max(...things.map(({ driftM }) => driftM));
    Object.assign(mesh, { name, receiveShadow: true, matrixAutoUpdate: false });
    group.add(mesh);
    animators.push(update);
    yield;
  }
}
