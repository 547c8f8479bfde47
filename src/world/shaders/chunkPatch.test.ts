import { ShaderChunk } from "three";
import { afterEach, expect, it } from "vitest";
import { chunkPatch } from "./chunkPatch";

const originals = { ...ShaderChunk };
const installFog = chunkPatch<string>("test fog", {
  edit(chunk, colour) {
    chunk("fog_vertex").text = "";
    chunk("fog_fragment").replace("fogColor", colour);
  },
});
const installDimming = chunkPatch("test dimming", {
  edit: (chunk) => chunk("fog_fragment").before("#ifdef USE_FOG", "gl_FragColor *= 0.5;"),
});
const installFault = chunkPatch("test fault", {
  edit(chunk) {
    chunk("fog_vertex").text = "";
    chunk("fog_fragment").replace("a line of another release", "");
  },
});
afterEach(() => expect(ShaderChunk).toEqual(originals));

it.each([{ first: 0 }, { first: 1 }])("leaves no trace, whichever of two patches goes first: $first", ({ first }) => {
  const undo = [installFog("red"), installDimming()];
  expect(ShaderChunk.fog_fragment).toMatch(/^gl_FragColor \*= 0\.5;\s+#ifdef USE_FOG[^]+red/);
  undo[first]();
  expect(ShaderChunk.fog_fragment.includes("red")).toBe(first === 1);
  expect(ShaderChunk.fog_fragment.includes("0.5")).toBe(first === 0);
  undo[1 - first]();
});

it("keeps a patch until the last world that installed it is gone", () => {
  const leaveFirst = installFog("red");
  const leaveSecond = installFog("blue");
  expect(ShaderChunk.fog_fragment).toContain("blue");
  leaveFirst();
  leaveFirst();
  expect(ShaderChunk.fog_fragment).toContain("blue");
  leaveSecond();
});

it("changes nothing when one of its texts is missing", () => {
  const undo = installFog("red");
  const before = { ...ShaderChunk };
  expect(() => installFault()).toThrow('"test fault": there is no "a line of another release"');
  expect(ShaderChunk).toEqual(before);
  undo();
});

it("changes only a part of a chunk", () => {
  const undo = chunkPatch("test part", {
    edit: (chunk) =>
      chunk("lights_fragment_begin").within(
        "#if ( NUM_DIR_LIGHTS > 0 ) && defined( RE_Direct )",
        "#if ( NUM_RECT_AREA_LIGHTS > 0 )",
        (suns) => suns.replace("RE_Direct( directLight,", "RE_Direct( softened,"),
      ),
  })();
  expect(ShaderChunk.lights_fragment_begin.split("RE_Direct( softened,")).toHaveLength(2);
  expect(ShaderChunk.lights_fragment_begin.split("RE_Direct( directLight,").length).toBeGreaterThan(2);
  undo();
});
