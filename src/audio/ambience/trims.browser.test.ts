import { expect, test } from "vitest";
import { loudness } from "../../../tests/tools/loudness";
import { whole } from "../../core/steps";
import { seededRandom } from "../../core/random";
import { ambienceBedKinds } from "./ambienceBeds";
import { ambienceShotKinds } from "./ambienceCalls";
import { synthBed } from "./bedSynth";
import { noiseBuffers } from "./noiseBuffers";
import { synthCall } from "./synthCall";

const rate = 24_000;

async function rendered(
  seconds: number,
  play: (ctx: OfflineAudioContext, seed: number) => void,
  seed: number,
): Promise<Float32Array> {
  const ctx = new OfflineAudioContext(1, seconds * rate, rate);
  play(ctx, seed);
  return (await ctx.startRendering()).getChannelData(0);
}

const mean = (values: readonly number[]) => values.reduce((sum, value) => sum + value, 0) / values.length;

test.each(ambienceBedKinds)("our own %s is as loud as a recording", async (kind) => {
  const data = await rendered(
    20,
    (ctx, seed) => {
      const bed = synthBed(kind, ctx, whole(noiseBuffers(ctx)), seededRandom(seed));
      bed.out.connect(ctx.destination);
      for (let atS = 0; atS < 20; atS += 0.2) bed.tick?.(atS, atS);
    },
    1,
  );
  expect(
    Math.abs(loudness([data, data], rate).lufs + 20),
    `${kind}: ${loudness([data, data], rate).lufs}`,
  ).toBeLessThan(1.5);
});

test.each(ambienceShotKinds)("our own call of a %s is as loud as a recording", async (kind) => {
  const levels: number[] = [];
  for (const seed of [1, 2, 3]) {
    const data = await rendered(
      12,
      (ctx) => {
        const gain = new GainNode(ctx);
        gain.connect(ctx.destination);
        synthCall({ kind, rate: 1, gain: 1, pan: 0 }, gain, null, whole(noiseBuffers(ctx)), seededRandom(seed), 0.03);
      },
      seed,
    );
    levels.push(loudness([data, data], rate).loudestLufs);
  }
  expect(Math.abs(mean(levels) + 16), `${kind}: ${mean(levels)}`).toBeLessThan(1.5);
});
