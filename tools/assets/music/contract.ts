import { readFileSync } from "node:fs";
import type { Contract } from "../contract";
import { sampleRate } from "../kit/ogg";
import { loopSamples } from "./horizonLoop";

export const contract: Contract = {
  files: ["music/tarnwell-horizon-loop.ogg"],
  faultsOf: (file) => {
    const bytes = readFileSync(`assets/${file}`);
    const head = bytes.indexOf("\x01vorbis", 0, "latin1");
    if (head < 0) return Promise.resolve(["is no Ogg Vorbis"]);
    const rate = bytes.readUInt32LE(head + 12);
    const length = Number(bytes.readBigInt64LE(bytes.lastIndexOf("OggS", undefined, "latin1") + 6));
    return Promise.resolve([
      ...rate !== sampleRate ? [`has ${rate} samples a second, not ${sampleRate}`] : [],
      ...length !== loopSamples ? [`is ${length} samples long, not ${loopSamples}: the loop would stumble`] : [],
    ]);
  },
};
