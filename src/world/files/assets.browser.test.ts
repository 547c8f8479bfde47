import { EquirectangularReflectionMapping } from "three";
import { expect, it, vi } from "vitest";
import { settleWithin } from "../../core/settleWithin";
import { enterScene, loadEnvMap, loadImage } from "./assets";
import { loadWorldModel, preloadModels, worldModelFiles } from "./models/worldModels";

const grass = "grass_ground_lum_1k.jpg";
const sky = "kloofendal_48d_partly_cloudy_puresky_1k.hdr";
const spruce = "tn_fichte_low";

it("gives nothing for what is missing or broken, and a picture that never comes holds nobody up", async () => {
  expect(await Promise.all([loadImage("missing.jpg"), loadEnvMap("missing.hdr"), loadWorldModel("missing")])).toEqual([
    undefined,
    undefined,
    undefined,
  ]);
  // A photo is no sky and no model.
  expect(await Promise.all([loadEnvMap(`../textures/${grass}`), loadWorldModel(`../textures/${grass}?`)])).toEqual([
    undefined,
    undefined,
  ]);
  expect(await settleWithin(new Promise(() => {}), 20)).toBeUndefined();
  expect(await settleWithin(loadImage(grass), 10_000)).toMatchObject({ naturalWidth: 1024 });
});

it("reads where a sky's sun stands and how bright its horizon is", async () => {
  const { texture, sunDir, horizon } = (await loadEnvMap(sky))!;
  expect(texture.mapping).toBe(EquirectangularReflectionMapping);
  expect((Math.asin(sunDir.y) * 180) / Math.PI).toBeGreaterThan(20);
  expect(Math.min(...horizon)).toBeGreaterThan(0.1);
});

it("adds models that come late to the map it has given", async () => {
  // Another test may have loaded this model with a whole world.
  worldModelFiles.keepOnly(new Set());
  const progress: string[] = [];
  const models = await preloadModels([spruce, "missing"], 0, (done, total) => progress.push(`${done}/${total}`));
  expect(models.size).toBe(0);
  await expect.poll(() => progress).toEqual(["1/2", "2/2"]);
  expect([...models.keys()]).toEqual([spruce]);
  expect(await preloadModels([], 10_000)).toEqual(new Map());
});

it("forgets what another scene doesn't need", async () => {
  const load = () =>
    Promise.all([loadImage(grass), loadEnvMap(sky), loadWorldModel(spruce), loadWorldModel("tn_fichte")]);
  enterScene("lake", new Set(), "");
  const first = await load();
  enterScene("lake", new Set(), "");
  const same = await load();
  expect(same.map((file, i) => file === first[i])).toEqual([true, true, true, true]);

  const freed = vi.fn();
  first[1]!.texture.addEventListener("dispose", freed);
  enterScene("lake/stadt", new Set([spruce]), sky);
  const next = await load();
  expect(next.map((file, i) => file === first[i])).toEqual([false, true, true, false]);
  enterScene("winter", new Set(), "");
  await expect.poll(() => freed).toHaveBeenCalledOnce();
});
