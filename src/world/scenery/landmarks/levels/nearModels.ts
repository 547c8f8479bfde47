import type { Camera, Group } from "three";
import { StepRunner, type Steps } from "../../../../core/steps";
import { landmarkHighBuildM, landmarkHighDropM, type LandmarkLod } from "./landmarkLod";

const sliceMs = 5;

/** Gives landmarks near the camera their detailed models, one after another, and takes them away again. */
export class NearModels {
  #building: { landmark: LandmarkLod; work: StepRunner<Group> } | undefined;
  /** Landmarks whose builder failed. They stay simple. */
  readonly #failed = new Set<LandmarkLod>();

  constructor(
    private readonly landmarks: readonly LandmarkLod[],
    private readonly camera: Camera,
    private readonly build: (landmark: LandmarkLod) => Steps<Group>,
  ) {}

  /** Builds all models near the start, while the loading screen shows. */
  *buildAll(): Steps {
    while (!this.work(performance.now() + sliceMs)) yield;
  }

  /** Builds until the clock reaches `deadlineMs`. True when nothing is left to build. */
  work(deadlineMs: number): boolean {
    let nearest: LandmarkLod | undefined;
    let nearestM = landmarkHighBuildM;
    for (const landmark of this.landmarks) {
      landmark.see(this.camera);
      const { awayM } = landmark;
      if (awayM > landmarkHighDropM) this.#drop(landmark);
      if (awayM >= nearestM || landmark.high || this.#failed.has(landmark)) continue;
      nearest = landmark;
      nearestM = awayM;
    }
    if (!this.#building && nearest) this.#building = { landmark: nearest, work: new StepRunner(this.build(nearest)) };
    if (!this.#building) return true;
    const { landmark, work } = this.#building;
    try {
      if (!work.runUntil(deadlineMs)) return false;
      landmark.addHigh(work.result!);
    } catch (error) {
      console.warn(`${landmark.name} has no details.`, error);
      this.#failed.add(landmark);
    }
    this.#building = undefined;
    return false;
  }

  dispose(): void {
    this.#building?.work.dispose();
    this.#building = undefined;
  }

  #drop(landmark: LandmarkLod): void {
    landmark.removeHigh();
    if (this.#building?.landmark === landmark) this.dispose();
  }
}
