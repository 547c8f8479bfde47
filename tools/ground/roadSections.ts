import { Group } from "three";
import { StepRunner } from "../../src/core/steps";
import type { WorldLayout, WorldSection } from "../../src/world/records";
import { buildRoadSection, type RoadPiece } from "../../src/world/road/buildRoadSection";
import type { RoadKit } from "../../src/world/road/roadKit";
import { boxDistance } from "../../src/world/space/cells";

const wantedM = 1500;
const keptM = 2200;

/** The roads around a place, built a little in each frame. */
export class RoadSections {
  readonly group = new Group();
  readonly #built = new Map<WorldSection, StepRunner<RoadPiece>>();

  constructor(private readonly world: WorldLayout, private readonly kit: RoadKit) {}

  /** True once all is there. */
  update(x: number, z: number, budgetMs: number): boolean {
    const endMs = performance.now() + budgetMs;
    const distanceTo = ({ box }: WorldSection) => boxDistance(box, x, z);
    for (const [section, run] of this.#built) if (distanceTo(section) > keptM) this.#drop(section, run);
    const wanted = [...this.world.sections, ...this.world.linkSections].filter((section) => distanceTo(section) < wantedM);
    for (const section of wanted.sort((a, b) => distanceTo(a) - distanceTo(b))) {
      const run = this.#built.get(section) ?? this.#start(section);
      if (run.result) continue;
      if (!run.runUntil(endMs)) return false;
      this.group.add(run.result!.group);
    }
    return true;
  }

  dispose(): void {
    for (const [section, run] of this.#built) this.#drop(section, run);
  }

  #start(section: WorldSection): StepRunner<RoadPiece> {
    const { a, b, villages, link } = section;
    const run = new StepRunner(buildRoadSection(this.world, this.kit, a, b, villages, link === undefined ? undefined : this.world.links[link]));
    this.#built.set(section, run);
    return run;
  }

  #drop(section: WorldSection, run: StepRunner<RoadPiece>): void {
    this.#built.delete(section);
    run.result?.group.removeFromParent();
    run.result?.dispose();
    run.dispose();
  }
}
