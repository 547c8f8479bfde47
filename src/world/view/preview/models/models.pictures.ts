import type { Model } from "../../../../../tests/tools/models";
import type { Picture } from "../../../../../tests/tools/pictures";

/** All models that files named `*.models.ts` register beside the code of the things. */
export const models = Object.values(
  import.meta.glob<Model[]>("/src/world/**/*.models.ts", { eager: true, import: "default" }),
).flat();

export default models.map(({ name }): Picture => ({
  name: `model-${name}`,
  address: `/app/src/world/view/preview/models/index.html?name=${name}`,
  sizes: [{ width: 1680, height: 300 }],
  languages: ["en"],
  async show(page) {
    await page.waitForFunction(() => document.title === "ready", undefined, { timeout: 300_000 });
    await page.setViewportSize({
      width: 1680,
      height: await page.evaluate(() => document.documentElement.scrollHeight),
    });
  },
}));
