import { readFileSync } from "node:fs";
import { basename } from "node:path";
import { soundEntry, soundIdsWithPrefix } from "../../../src/audio/catalog/soundCatalog";
import type { Contract } from "../contract";
import { sampleRate } from "../kit/ogg";
import { samplesOf } from "./finished";

/** What is wrong with a sound file: its format, sample rate or length. */
export function soundFaults(file: string, samples: number): string[] {
  const bytes = readFileSync(`assets/${file}`);
  const head = bytes.indexOf("\x01vorbis", 0, "latin1");
  if (head < 0) return ["is no Ogg Vorbis"];
  const rate = bytes.readUInt32LE(head + 12);
  const length = Number(bytes.readBigInt64LE(bytes.lastIndexOf("OggS", undefined, "latin1") + 6));
  return [
    ...(rate !== sampleRate ? [`has ${rate} samples a second, not ${sampleRate}`] : []),
    ...(length !== samples ? [`is ${length} samples long, not ${samples}`] : []),
  ];
}

/** The contract of a family that makes all sounds whose names begin with one of the prefixes. */
export function soundContract(prefixes: readonly string[], cheapest?: string): Contract {
  return {
    files: prefixes.flatMap(soundIdsWithPrefix).map((id) => `audio/${id}.ogg`),
    cheapest: cheapest && `audio/${cheapest}.ogg`,
    faultsOf: (file) => Promise.resolve(soundFaults(file, samplesOf(soundEntry(basename(file, ".ogg"))?.dur ?? 0))),
  };
}
