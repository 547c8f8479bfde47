import { BaseSequencer, type TestSpecification } from "vitest/node";

/** A machine that has run the tests before knows how long each takes. A new one would start the largest files first, and in the end wait for one of these alone. */
const longest = [
  "tests/", "tools/", "src/world/linkedShaders.", "src/world/scenery/countryside/", "src/ride/session/", "src/ride/effects/",
  "server/account/", "src/world/scenery/", "src/games/", "src/world/road/", "src/world/landscape/",
];

export class LongestFirst extends BaseSequencer {
  override async sort(files: TestSpecification[]): Promise<TestSpecification[]> {
    const rank = ({ moduleId }: TestSpecification) => {
      const place = longest.findIndex((path) => moduleId.startsWith(`${this.ctx.config.root}/${path}`));
      return place < 0 ? longest.length : place;
    };
    return (await super.sort(files)).sort((a, b) => rank(a) - rank(b));
  }
}
