import { Group } from "three";
import { smoothStep } from "../../../core/easing";
import type { Steps } from "../../../core/steps";
import type { BuildSite, SectionPiece } from "../../landscape/buildSite";
import { disposeGeometries } from "../../mesh/disposeGeometries";
import type { WorldLayout } from "../../records";
import { layStonePhotos } from "../stone/stonePhotos";
import { buildLandmark } from "./builders/buildLandmark";
import type { LandmarkLevel } from "./builders/landmarkBuilder";
import { groundOf } from "./builders/landmarkGround";
import { disposeLandmarkMaterials, prepareLandmarkMaterials, setLandmarkNight } from "./kit/landmarkMaterials";
import { joinWalls } from "./joinWalls";
import { LandmarkLod } from "./levels/landmarkLod";
import { NearModels } from "./levels/nearModels";
import type { PlacedLandmark } from "./siting/placedLandmark";
import { routeLandmarks } from "./siting/routeLandmarks";

/** Share of a frame's building time that landmarks may use. */
const share = 0.25;

/** How brightly the lamps of landmarks shine: 0 by day, 1 at night. */
export const landmarkNight = (daylight: number): number => 1 - smoothStep(0.2, 0.7, daylight);

/** All landmarks of a world, each where the search for its place put it. */
export function* buildLandmarkGroup(world: WorldLayout, daylight: () => number, site: BuildSite): Steps<SectionPiece> {
  const group = Object.assign(new Group(), { name: "wahrzeichen" });
  const placements = joinWalls(routeLandmarks(world.def.id, world));
  if (placements.length === 0) return { group, dispose() {} };
  const landmarks: LandmarkLod[] = [];
  const samples = yield* prepareLandmarkMaterials();
  layStonePhotos(site.photos);
  group.add(samples);
  const build = (placement: PlacedLandmark, level: LandmarkLevel) =>
    buildLandmark({ placement, level, groundAt: groundOf(placement, site.groundAt) });
  const near = new NearModels(landmarks, site.camera, ({ placement }) => build(placement, "high"));
  const dispose = () => {
    near.dispose();
    for (const landmark of landmarks) landmark.dispose();
    disposeGeometries(samples);
    disposeLandmarkMaterials();
  };

  let isDone = false;
  try {
    for (const placement of placements) {
      try {
        const { x, y, z } = placement;
        const waterM = y - (world.field.waterAt(x, z) ?? -Infinity);
        const landmark = new LandmarkLod(placement, yield* build(placement, "low"), {
          roadM: world.grid.dRoadAt(x, z),
          waterM,
        });
        landmarks.push(landmark);
        group.add(landmark);
      } catch (error) {
        console.warn(`This world has no ${placement.kind} at ${Math.round(placement.at)} m.`, error);
      }
      yield;
    }
    yield* near.buildAll();
    isDone = true;
  } finally {
    if (!isDone) dispose();
  }
  return {
    group,
    update(timeS) {
      setLandmarkNight(landmarkNight(daylight()));
      near.work(performance.now() + share * site.preset.streamBudgetMs);
      for (const landmark of landmarks) {
        landmark.standOnLand(site.camera.position);
        landmark.move(timeS);
      }
    },
    dispose,
  };
}
