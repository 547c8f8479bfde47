import { afterAll, expect, it } from "vitest";
import { ShaderCheck } from "../../../../tests/tools/shaderCheck";
import { qualityPreset, setCurrentQuality } from "../../quality/preset";
import { kitLook } from "../kitColors";
import { defaultLook, oncomingLooks } from "../looks";
import { RiderRig } from "../rig/riderRig";
import { bodyMaterial } from "./bodyMaterial";
import { loadRiderGlb, loadRiderModels } from "./loadRiderModels";
import { loadSkinTexture } from "./skinTextures";

const bodies = (await loadRiderModels())!;
const check = new ShaderCheck();
afterAll(() => check.dispose());

it("dresses both bodies with a sound shader, also without a list of skins", () => {
  const rigs = [bodies, bodies.female!, { ...bodies, face: undefined }].map(
    (model) => new RiderRig(model, { material: bodyMaterial(model, defaultLook, kitLook(defaultLook), { name: "" }) }),
  );
  expect(check.faults(() => rigs.map(({ object }) => object))).toEqual([]);
  for (const rig of rigs) rig.dispose();
});

it("shows the rider's own skin in full, others' smaller, and each from its file as soon as it is there", async () => {
  setCurrentQuality(qualityPreset("high", false));
  const dress = (isOwn: boolean, look = defaultLook) =>
    bodyMaterial(bodies, look, kitLook(look), { name: "Tarek", isOwn });
  const width = ({ map }: ReturnType<typeof dress>) => (map!.image as ImageBitmap).width;
  expect([dress(true), dress(false)].map(width)).toEqual([1024, 512]);
  const [dark, gone] = [dress(false, oncomingLooks[5]), dress(false, oncomingLooks[5])];
  const before = dark.map;
  gone.dispose();
  await expect.poll(() => dark.map).not.toBe(before);
  expect([width(dark), gone.map]).toEqual([512, before]);
});

it.each(["missing.jpg", "rider_mh_m.glb"])("has no skin, and asks once, when the file is %s", async (file) => {
  const load = () => loadSkinTexture(file, bodies.material.map!, 512);
  const first = load();
  expect(await first).toBeUndefined();
  expect(load()).toBe(first);
});

it("has no body when its file is missing, a page or another model", async () => {
  expect(await Promise.all(["missing", "../../../index.html?", "helmet_road"].map(loadRiderGlb))).toEqual([
    undefined,
    undefined,
    undefined,
  ]);
});
