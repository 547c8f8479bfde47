import { readFileSync } from "node:fs";
import { join } from "node:path";
import { expect, it } from "vitest";
import { heroFilmSize } from "./films";
import { countAt } from "./reveal";

it("says the same in both languages", () => {
  const [german, english] = ["index.html", "en/index.html"].map((file) =>
    readFileSync(join(import.meta.dirname, "..", file), "utf8").match(
      /<\/?[a-z]\w*|class="[^"]*"|data-(?!film)\w+|aria-\w+(?==)| hidden(?=>)|<!--#.*?-->/g,
    ),
  );
  expect(english).toEqual(german);
});

it("counts fast at first, then slower", () => {
  expect([0, 450, 900, 2000].map((ms) => countAt(24, ms))).toEqual([0, 21, 24, 24]);
});

it("takes no larger film than the window shows", () => {
  expect([
    heroFilmSize(390, 3),
    heroFilmSize(1366, 1),
    heroFilmSize(1366, 2),
    heroFilmSize(1600, 1),
    heroFilmSize(2560, 1),
  ]).toEqual(["-960", "", "-1920", "", "-1920"]);
});
