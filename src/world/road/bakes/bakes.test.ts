import { expect, it } from "vitest";
import { cobbleCourses } from "../../files/bakes/stones";
import { textHash } from "../../../core/random";

it("draws what every road of the world shares, number for number", () => {
  expect(textHash("tarnwell-asphalt")).toBe(1945487596);
  expect(cobbleCourses().flatMap(({ starts }) => starts)).toHaveLength(229);
});
