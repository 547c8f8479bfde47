import { at, cogs, cogX, palette, pitchRadius } from "../bikeGeometry";
import { type DetailSpec } from "../detail";
import type { PartBins } from "../partBins";
import { ringStack, toothedRing } from "../rings";
import { tubeBetween } from "../tubes";

const largeCogs = 0x464a51;

export function buildCassette(bins: PartBins, { hi, hd }: DetailSpec): void {
  const { silver, darkMetal } = palette;
  if (!hi) {
    bins.add("metal", tubeBetween(at(-0.064, 0, 0), at(-0.0222, 0, 0), 0.025, pitchRadius(28), 8, 0x33363b));
    return;
  }
  if (!hd) {
    const steps = [0, 3, 6, 9].flatMap((cog) => {
      const [radius, x] = [pitchRadius(cogs[cog]) + 0.002, cogX(cog)];
      return [
        [radius, x - 0.001],
        [radius, x + 0.001],
        [radius - 0.004, x + 0.0028],
      ] as const;
    });
    bins.add(
      "metal",
      ringStack([[0.012, -0.066], ...steps], 10, (entry) => (entry <= 6 ? silver : largeCogs)),
    );
    return;
  }
  for (const [k, teeth] of cogs.entries()) {
    const colour = k < 7 ? silver : largeCogs;
    bins.add(
      "metal",
      toothedRing(
        teeth,
        cogX(k),
        0.0018,
        k === 0 ? 0.013 : pitchRadius(cogs[k - 1]) - 0.006,
        -1,
        false,
        colour,
        colour,
      ),
    );
  }
  bins.add("metal", tubeBetween(at(-0.067, 0, 0), at(-0.0645, 0, 0), 0.016, 0.016, 16, darkMetal));
}
