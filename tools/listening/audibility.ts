import { smallSpeakerThird, thirdsOfOctaves } from "./spectrum";

export interface Audibility {
  /** Share of its time in which it is at least as loud as all others together, in its strongest third of an octave. */
  share: number;
  /** How far it stands out from the others at its best, in decibels. */
  marginDb: number;
}

interface Room {
  /** Sounds all the time, like a fan. */
  noise?: Float32Array;
  /** Whether the speaker gives nothing below 250 Hz. */
  smallSpeaker?: boolean;
}

/** Below this level, a source hardly sounds: in decibels, compared with its loudest moment. */
const soundsDb = -20;

/** Which of several sounds people would notice while all of them play. */
export function audibility(
  sources: ReadonlyMap<string, Float32Array>,
  rate: number,
  { noise, smallSpeaker = false }: Room = {},
): Map<string, Audibility> {
  const bands = new Map([...sources].map(([name, data]) => [name, thirdsOfOctaves(data, rate)] as const));
  const always = noise && thirdsOfOctaves(noise, rate);
  const first = smallSpeaker ? smallSpeakerThird : 0;
  const moments = Math.max(0, ...[...bands.values()].map((rows) => rows.length));
  const all = Array.from({ length: moments }, (_, moment) => {
    const sum = Float64Array.from(always?.[moment % always.length] ?? [...bands.values()][0][moment].map(() => 0));
    for (const rows of bands.values())
      rows[moment]?.forEach((power, third) => {
        sum[third] += power;
      });
    return sum;
  });
  return new Map(
    [...bands].map(([name, rows]) => {
      const loudness = rows.map((row) => row.subarray(first).reduce((most, power) => Math.max(most, power), 0));
      const least = Math.max(...loudness) * 10 ** (soundsDb / 10);
      let [sounding, heard, best] = [0, 0, -Infinity];
      rows.forEach((row, moment) => {
        if (loudness[moment] <= 1e-14 || loudness[moment] < least) return;
        sounding++;
        const third = row.indexOf(loudness[moment], first);
        const marginDb = 10 * Math.log10(row[third] / Math.max(1e-14, all[moment][third] - row[third]));
        if (marginDb >= 0) heard++;
        best = Math.max(best, marginDb);
      });
      return [name, { share: sounding > 0 ? heard / sounding : 0, marginDb: best }];
    }),
  );
}
