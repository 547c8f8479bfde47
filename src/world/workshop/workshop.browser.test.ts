import { expect, it, vi } from "vitest";
import { assetUrl } from "../files/assetUrl";
import { worldThread } from "../files/worldThread";
import { readHere, readPhotoBytes } from "../terrain/surface/photoBytes";
import { baseTexturePack } from "../terrain/surface/texturePacks";
import { paintings } from "./paintings";

/** Each list of bytes as its length and checksum: millions of them are compared quickly so. */
function sums(picture: unknown): unknown {
  if (!ArrayBuffer.isView(picture))
    return typeof picture === "object" && picture
      ? Object.entries(picture).map(([name, part]) => [name, sums(part)])
      : picture;
  const bytes = picture as Uint8Array;
  let sum = 0;
  for (let i = 0; i < bytes.length; i++) sum = (Math.imul(sum, 31) + bytes[i]) | 0;
  return [bytes.length, sum];
}

it("makes the same pictures in another thread as on the page", async () => {
  await worldThread.start();
  for (const { name, picture } of paintings)
    expect(sums(await worldThread.ask("paint", name)), name).toEqual(sums(picture));
  for (const file of [baseTexturePack.terrain[0], baseTexturePack.terrainNor[0]]) {
    const photo = await worldThread.ask("photo", assetUrl(`textures/${file}`), 256);
    expect(photo).toHaveLength(4 * 256 ** 2);
    expect(sums(photo), file).toEqual(sums(await readHere(file, 256)));
  }
  expect(await worldThread.ask("photo", assetUrl("textures/none.webp"), 256)).toBeUndefined();
});

it("is asked for photos that have arrived, and waits for no line", async () => {
  const ask = vi.spyOn(worldThread, "ask");
  expect(await readPhotoBytes("none.webp", 8)).toBeUndefined();
  expect(ask).not.toHaveBeenCalled();
  expect(await readPhotoBytes(baseTexturePack.terrain[0], 8)).toHaveLength(4 * 8 ** 2);
  expect(ask).toHaveBeenCalledOnce();
  ask.mockRestore();
});
