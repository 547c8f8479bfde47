import { Euler, Matrix4, Mesh, Vector3 } from "three";
import type { Steps } from "../../../core/steps";
import type { Point } from "../../mesh/polygons";
import { hash3 } from "../../space/random";
import { splitTurbineModel, type TurbineParts } from "../buildings/splitTurbine";
import { sceneryDensities, wantedCount } from "../catalog/sceneryDensities";
import type { DecorKit } from "../decor/decorKit";
import type { EggSink } from "../decor/eggSink";
import type { SectionPlacer } from "../placement/sectionPlacer";
import { hidesSight } from "../placement/sight";
import { isLevel, loadedEntries, pickEntry, searchSpots } from "../placement/spots";

const roomM = 10;
const roadM = 40;
const takenM = 8;

/** Windmills whose sails turn. */
export function* placeMills(placer: SectionPlacer, sink: EggSink, kit: DecorKit): Steps {
  const { km, isLow, random } = placer;
  const mills = loadedEntries(placer, "mill");
  if (mills.length === 0) return;
  yield* searchSpots(
    placer,
    { wanted: wantedCount(sceneryDensities.mill, km, random(), isLow), tries: 25, lateralM: [50, 140], random },
    ({ x, z }) => {
      if (!placer.ground.isFree(x, z, roomM, roadM) || !isLevel(placer, x, z, 5) || hidesSight(placer, x, z))
        return false;
      const { name, heightM } = pickEntry(mills, random)!;
      const yaw = placer.ground.faceRoad(x, z) + 0.8 * (random() - 0.5);
      const y = placer.lowGround(x, z, 5) - 0.3;
      const parts = splitTurbineModel(kit.model(name)!, heightM);
      if (parts) placeSplitTurbine(sink, kit, parts, [x, y, z], yaw);
      else placer.put(name, x, z, yaw, 1, 0, y);
      placer.ground.mark(x, z, takenM);
      return true;
    },
  );
}

/** Places a mill whose rotor turns clockwise, seen from the front. Its shapes then belong to the section. */
export function placeSplitTurbine(
  { still, group, animators, owned }: Pick<EggSink, "still" | "group" | "animators" | "owned">,
  { material }: Pick<DecorKit, "material">,
  { rest, rotor, hub }: TurbineParts,
  [x, y, z]: Point,
  yaw: number,
): void {
  const place = new Matrix4()
    .makeRotationY(yaw)
    .setPosition(x - group.position.x, y - group.position.y, z - group.position.z);
  still.push(rest.applyMatrix4(place));
  const mesh = new Mesh(owned.own(rotor), material);
  const { x: hubX, y: hubY, z: hubZ } = new Vector3().copy(hub).applyMatrix4(place);
  Object.assign(mesh, { name: "rotor", castShadow: true, receiveShadow: true, matrixAutoUpdate: false });
  group.add(mesh);
  const speed = 0.5 + 0.3 * hash3(Math.round(x), Math.round(z), 3);
  const phase = 2 * Math.PI * hash3(Math.round(x), Math.round(z), 4);
  const angles = new Euler(0, yaw, 0, "YXZ");
  animators.push((timeS) => {
    angles.z = -(timeS * speed + phase);
    mesh.matrix.makeRotationFromEuler(angles).setPosition(hubX, hubY, hubZ);
    mesh.matrixWorldNeedsUpdate = true;
  });
}
