import { soundEntry, type SoundAsset } from "../../../src/audio/catalog/soundCatalog";
import { loudness } from "../../../tests/tools/loudness";
import { ogg, sampleRate } from "../kit/ogg";
import type { Recipes } from "../recipes";

/** Samples from −1 to 1, in one channel, or left and right. Their loudness doesn't matter: `finished` sets it. */
export type Sound = readonly [Float32Array] | readonly [left: Float32Array, right: Float32Array];

/** The loudest that a sample may be: −1 dBFS. */
const ceiling = 0.89;
const silentEnd = 256;
const fadeS = 0.012;

/** Loudness that a file should have in LUFS, as a whole or in its loudest 0.4 s. */
export function wantedLoudness(id: string, { kind }: SoundAsset): { lufs: number; ofLoudest: boolean } {
  if (kind === "music") return { lufs: -18, ofLoudest: false };
  if (kind === "loop") return { lufs: -20, ofLoudest: false };
  // Louder than others, as it has to be heard among the rider's own tyres.
  if (id.startsWith("so_bike_bell_")) return { lufs: -8, ofLoudest: true };
  return { lufs: /^so_(jingle|ui)_/.test(id) ? -10 : -16, ofLoudest: true };
}

/** Loudness of a sound when played on both sides. */
export function heardLoudness(sound: Sound, ofLoudest: boolean): number {
  const both = sound.length === 1 ? [sound[0], sound[0]] : sound;
  const { lufs, loudestLufs } = loudness(both, sampleRate);
  return ofLoudest ? loudestLufs : lufs;
}

export const samplesOf = (seconds: number): number => Math.round(seconds * sampleRate);

/**
 * Gives a sound the length that the catalog says and the loudness of its kind, and a quiet end to all that isn't a
 * loop.
 */
export function finished(id: string, sound: Sound): Sound {
  const entry = soundEntry(id);
  if (!entry) throw new Error(`the catalog has no ${id}`);
  const length = samplesOf(entry.dur);
  if (entry.loop && sound[0].length !== length)
    throw new Error(`a loop of ${sound[0].length} samples, not ${length}, would stumble`);
  const cut = sound.map((channel) => {
    const data = new Float32Array(length);
    data.set(channel.subarray(0, length));
    return entry.loop ? data : withQuietEnd(data);
  });
  const { lufs, ofLoudest } = wantedLoudness(id, entry);
  const gain = 10 ** ((lufs - heardLoudness(cut as unknown as Sound, ofLoudest)) / 20);
  return limited(
    cut.map((data) => data.map((x) => x * gain)),
    entry.loop,
  ) as unknown as Sound;
}

/** Fades to silence just before the end, since decoders may drop the last samples. */
function withQuietEnd(data: Float32Array): Float32Array {
  const quietFrom = Math.max(0, data.length - Math.min(silentEnd, data.length / 8));
  const fade = Math.min(samplesOf(fadeS), data.length / 4);
  for (let i = Math.max(0, Math.floor(quietFrom - fade)); i < data.length; i++)
    data[i] *= Math.max(0, (quietFrom - i) / fade);
  return data;
}

/** Limiter: takes single peaks back softly, in a loop also across its seam. */
function limited(channels: Float32Array[], loop: boolean): Float32Array[] {
  const { length } = channels[0];
  const reach = samplesOf(0.004);
  const needed = new Float32Array(length).fill(1);
  for (let i = 0; i < length; i++) {
    const peak = Math.max(...channels.map((data) => Math.abs(data[i])));
    if (peak <= ceiling) continue;
    for (let k = -reach; k <= reach; k++) {
      const at = loop ? (i + k + length) % length : i + k;
      if (at < 0 || at >= length) continue;
      const share = 0.5 + 0.5 * Math.cos((Math.PI * k) / reach);
      needed[at] = Math.min(needed[at], 1 - share * (1 - ceiling / peak));
    }
  }
  return channels.map((data) => data.map((x, i) => x * needed[i]));
}

/** Recipes for a family's files, made from its sounds by id. */
export function soundRecipes(sounds: Readonly<Record<string, () => Sound | Promise<Sound>>>, quality = 2): Recipes {
  return Object.fromEntries(
    Object.entries(sounds).map(([id, make]) => [
      `audio/${id}.ogg`,
      async () => ogg(finished(id, await make()), quality),
    ]),
  );
}
