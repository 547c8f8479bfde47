import type { Picture } from "../../../../../tests/tools/pictures";
import { themeIds, themePresets } from "../../../routes/themes";
import { plantForms, plantMaterials } from "../plantKinds";

const materials = plantMaterials({ uTime: { value: 0 } });

/**
 * Every plant and rock of a theme, one kind in each picture. "plain" shows what stands there when no model has arrived.
 */
export default themeIds.flatMap((theme) => {
  const { scatter, fields } = themePresets[theme];
  const hasVines = scatter.crops > 0 && fields?.crops.some(({ kind }) => kind === "vines");
  const kinds = [...plantForms(themePresets[theme], materials).map(({ kind }) => kind), ...(hasVines ? ["vine"] : [])];
  return [...kinds, ...(theme === "lake" ? ["plain"] : [])].map((kind): Picture => ({
    name: `plants-${theme}-${kind}`,
    address: `/app/src/world/nature/plants/preview/index.html?theme=${theme}&kind=${kind}`,
    sizes: [{ width: 1400, height: 300 }],
    languages: ["en"],
    async show(page) {
      await page.waitForFunction(() => document.title === "ready", undefined, { timeout: 300_000 });
      await page.setViewportSize({
        width: 1400,
        height: await page.evaluate(() => document.documentElement.scrollHeight),
      });
    },
  }));
});
