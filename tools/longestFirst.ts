import { BaseSequencer, type TestSpecification } from "vitest/node";

/**
 * Tests that take longest, which start first. A machine that has run the tests before knows how long each takes. A new
 * one would start with the largest files, and in the end wait for one of the tests below alone.
 */
const longest = [
  "src/world/linkedShaders.",
  "src/ride/effects/hourOf",
  "tools/routeDecor.",
  "tools/assets/contract.",
  "tests/",
  "src/world/nature/plants/placement/",
  "src/ride/session/",
  "src/world/scenery/",
];

export class LongestFirst extends BaseSequencer {
  override async sort(files: TestSpecification[]): Promise<TestSpecification[]> {
    const rank = ({ moduleId, project }: TestSpecification) => {
      const place = longest.findIndex((path) => moduleId.startsWith(`${this.ctx.config.root}/${path}`));
      // Files that share a process only do so when they follow each other.
      return place < 0 ? longest.length + Number(!project.config.isolate) : place;
    };
    return (await super.sort(files)).sort((a, b) => rank(a) - rank(b));
  }
}
