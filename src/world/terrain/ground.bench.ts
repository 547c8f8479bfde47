import { hillyLand } from "../../../tests/tools/hillyWorld";
import { bench } from "../../../tests/tools/bench";
import { themeIds } from "../routes/themes";
import { HeightGrid } from "./heightGrid";
import { LandscapeLayout } from "../landscape/landscapeLayout";

for (const theme of themeIds) {
  bench(`ground of ${theme}`, ({ time }) => {
    const village = { at: 0.02, side: 1, houses: 12, church: true } as const;
    const inp = hillyLand(theme, { villages: [village] });
    const { field } = inp;
    let n = 0;
    const next = () => n++ % 400;
    time("1,000 heights beside the road", () => {
      for (let k = 0; k < 1000; k++) field.heightAt(1400 + (k % 32) * 12, next());
    });
    time("a block of the height grid, 128 m wide", () => new HeightGrid(field, next()).heightAt(1500, 64));
    time("what grows on 128 m, with the village", () => new LandscapeLayout(inp).tile(12, next() % 8));
  });
}
