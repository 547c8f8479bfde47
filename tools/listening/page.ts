// Runs in the browser, which alone can render sound: see tools/listen.ts.
import { pinkNoiseBuffer } from "../../src/audio/synth/roadLoops";
import { asBytes, bytesToBase64 } from "../../src/core/bytes";
import { whole } from "../../src/core/steps";
import { ensureTramLines } from "../../src/world/city/sites/tramLines";
import { buildWorldLayout } from "../../src/world/landscape/worldLayout";
import { routeCatalog } from "../../src/world/routes/catalog";
import { audibility, type Audibility } from "./audibility";
import { loudness, type Loudness } from "../../tests/tools/loudness";
import type { RideWish } from "./madeUpRide";
import { planned } from "./moments";
import { rate, record } from "./record";
import { sources } from "./sources";
import { spectrogram } from "./spectrum";

export interface HeardSource extends Loudness {
  name: string;
  heard?: Audibility;
  /** How it is heard from a tablet, beside a fan and a humming trainer. */
  heardInRoom?: Audibility;
}

export interface Listened {
  rows: HeardSource[];
  width: number;
  height: number;
  picture: string;
  sides: [string, string];
  rate: number;
  fasterThanLife: number;
}

const base64 = (data: Uint8Array | Float32Array) => bytesToBase64(asBytes(data));
const middle = ([left, right]: readonly [Float32Array, Float32Array]) =>
  left.map((sample, i) => (sample + right[i]) / 2);

/** The noise of the room lies 6 dB below the bike, which is the first of the sources. */
function roomNoise(bike: Loudness, length: number): Float32Array {
  const noise = pinkNoiseBuffer(rate, 8, 3);
  const gain = 10 ** ((bike.lufs - 6 - loudness([noise, noise], rate).lufs) / 20);
  return Float32Array.from({ length }, (_, i) => noise[i % noise.length] * gain);
}

export async function listen(wish: RideWish, only?: string): Promise<Listened> {
  const entry = routeCatalog.find(({ id }) => id === wish.route);
  if (!entry)
    throw new Error(`No route is called "${wish.route}". There are: ${routeCatalog.map(({ id }) => id).join(", ")}`);
  const layout = buildWorldLayout(entry);
  for (const { i } of layout.sections) whole(ensureTramLines(layout, i));
  const recordings = async (file: string) => {
    const reply = await fetch(`/assets/audio/${file}`);
    if (!reply.ok) throw new Error(`HTTP ${reply.status}`);
    return reply.arrayBuffer();
  };
  const isWanted: Readonly<Record<string, unknown>> = { cues: wish.moments?.length, music: wish.music };
  const names = Object.keys(sources).filter((name) => (only ? name === only : !(name in isWanted) || isWanted[name]));
  const { sides: mix, fasterThanLife } = await record(layout, wish, names, recordings);
  const alone = new Map<string, [Float32Array, Float32Array]>();
  for (const name of names)
    alone.set(name, names.length === 1 ? mix : (await record(layout, wish, [name], recordings)).sides);
  const heard = new Map([...alone].map(([name, sides]) => [name, middle(sides)] as const));
  const loud = new Map([...alone].map(([name, sides]) => [name, loudness(sides, rate)] as const));
  const open = audibility(heard, rate);
  const inRoom = audibility(heard, rate, { smallSpeaker: true, noise: roomNoise(loud.get(names[0])!, mix[0].length) });
  const [width, height] = [1200, 400];
  return {
    rows: [
      { name: "all", ...loudness(mix, rate) },
      ...names.map((name) => ({ name, ...loud.get(name)!, heard: open.get(name), heardInRoom: inRoom.get(name) })),
      ...planned(wish.moments ?? []).map(({ name, atS, untilS }) => {
        const during = mix.map((side) => side.subarray(atS * rate, untilS * rate));
        return { name: `at ${atS.toFixed(1)} s: ${name}`, ...loudness(during, rate) };
      }),
    ],
    width,
    height,
    picture: base64(spectrogram(middle(mix), rate, width, height)),
    sides: [base64(mix[0]), base64(mix[1])],
    rate,
    fasterThanLife,
  };
}

Object.assign(window, { listen });
