import { PerspectiveCamera, Scene } from "three";
import { expect, it } from "vitest";
import { countingRenderer, held } from "../../../../tests/tools/countingRenderer";
import { qualityPreset } from "../../quality/preset";
import { EffectChain } from "./effectChain";

it.each(["medium", "high", "ultra"] as const)(
  "takes no more memory after its first frame on %s, and gives all of it back",
  (tier) => {
    const renderer = countingRenderer();
    const chain = new EffectChain(renderer, new Scene(), new PerspectiveCamera(), qualityPreset(tier, false), 0.2);
    const textures = [1, 2, 3].map(() => {
      chain.render(0.1);
      return renderer.info.memory.textures;
    });
    expect(textures).toEqual(textures.map(() => textures[0]));
    chain.dispose();
    expect(held(renderer)).toEqual({ geometries: 0, textures: 0, programs: 0 });
  },
);
