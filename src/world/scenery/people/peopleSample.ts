import type { Object3D } from "three";
import type { Disposer } from "../../../core/disposer";
import { settled, type Steps, withPatience } from "../../../core/steps";
import type { ThemeId } from "../../records";
import { createCrowd } from "../../riders/crowd/createCrowd";
import type { CrowdMember, CrowdQuality } from "../../riders/crowd/records";
import { pedestrianScene } from "../../riders/crowd/scenes";
import { pedestrianStyles } from "../../riders/crowd/styles";

const patienceMs = 12_000;
const nowhereM = -1000;

/**
 * One of each figure that moves in a world. Nobody sees them, but their files are read and their shaders compiled
 * before the ride starts.
 */
export function* addPeopleSample(sample: Object3D, theme: ThemeId, quality: CrowdQuality, owned: Disposer): Steps {
  const scene = pedestrianScene(theme, false);
  const members = pedestrianStyles
    .filter(({ scenes }) => scenes.includes(scene))
    .map(({ id }): CrowdMember => ({ x: 0, y: nowhereM, z: 0, dirRad: 0, speed: 0, phase: 0, style: id }));
  const crowd = owned.own(createCrowd(sample, members, quality, { pool: true, standing: [] }));
  try {
    yield* withPatience(settled(crowd.ready), patienceMs);
  } catch {
    // Figures that load too slowly appear during the ride.
  }
}
