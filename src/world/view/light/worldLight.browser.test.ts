import { ImageLoader, PerspectiveCamera, Scene, WebGLRenderer } from "three";
import { afterEach, expect, it, vi } from "vitest";
import { countingRenderer } from "../../../../tests/tools/countingRenderer";
import { luminance } from "../../../core/colour";
import { routeCatalog } from "../../routes/catalog";
import { buildWorldLayout } from "../../landscape/worldLayout";
import { clearSky, skyHorizon } from "../../nature/sky/readSky";
import { WorldLight } from "./worldLight";

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

it("leaves no gap in the sky while a photo that comes late is still on its way to the graphics card", async () => {
  let arrive!: (photo: HTMLImageElement) => void;
  const load = vi.spyOn(ImageLoader.prototype, "loadAsync").mockReturnValue(
    new Promise((resolve) => {
      arrive = resolve;
    }),
  );
  const [renderer, scene, camera] = [countingRenderer(), new Scene(), new PerspectiveCamera()];
  const { theme } = buildWorldLayout(routeCatalog[0]);
  // An address of its own, because pages keep their photos and another test may have loaded this one.
  const atmosphere = { ...theme.atmosphere, hdri: `${theme.atmosphere.hdri}?late` };
  const light = new WorldLight(renderer, scene, { ...theme, atmosphere }, async () => {});
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  const ready = light.setup(false);
  await expect.poll(() => load).toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(6000);
  await ready;

  const image = new Image();
  image.src = "data:image/svg+xml,<svg xmlns='http://www.w3.org/2000/svg' width='64' height='32'/>";
  arrive(image);
  const findDome = () => scene.getObjectByName("sky-dome");
  await expect.poll(findDome).toBeDefined();
  const dome = findDome()!;
  dome.layers.set(31);
  renderer.render(scene, camera);
  expect(scene.background).not.toBeNull();
  dome.layers.set(0);
  renderer.render(scene, camera);
  expect(scene.background).toBeNull();
  light.dispose();
});

it("computes a sky in place of a missing one, as bright as all others and with haze in its colours", async () => {
  const [renderer, scene] = [new WebGLRenderer(), new Scene()];
  const { theme } = buildWorldLayout(routeCatalog[0]);
  const light = new WorldLight(
    renderer,
    scene,
    { ...theme, atmosphere: { ...theme.atmosphere, hdri: "missing_1k.hdr" } },
    async () => {},
  );
  await light.setup(false);
  const {
    fog: { colour },
    hazeRise,
  } = light.own;
  expect([luminance(skyHorizon(renderer, scene)!), luminance(colour)]).toEqual([expect.closeTo(1), expect.closeTo(1)]);
  expect(colour.map((channel, i) => channel * hazeRise![i])).toEqual(
    clearSky(renderer, scene)!.map((channel) => expect.closeTo(channel) as number),
  );
  expect(scene.environment).not.toBeNull();
  light.dispose();
  renderer.dispose();
  renderer.forceContextLoss();
});
