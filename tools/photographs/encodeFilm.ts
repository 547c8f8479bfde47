import { spawn } from "node:child_process";
import { once } from "node:events";
import { fadeS, framesPerS } from "./films";

/** A part of a film: so many seconds of a folder's frames. */
export interface Cut {
  folder: string;
  fromFrame: number;
  seconds: number;
}

/**
 * Browsers can encode films too, but smear cobbles and grass where ffmpeg, in two passes, keeps them at the same size.
 */
export async function encodeFilm(
  cuts: readonly Cut[],
  { file, width, kbits }: { file: string; width: number; kbits: number },
): Promise<void> {
  const height = Math.round((width * 9) / 32) * 2;
  const inputs = cuts.flatMap(({ folder, fromFrame, seconds }) => [
    "-framerate",
    `${framesPerS}`,
    "-start_number",
    `${fromFrame}`,
    "-t",
    `${seconds}`,
    "-i",
    `${folder}/%04d.jpg`,
  ]);
  const scaled = cuts.map(
    (_, i) =>
      `[${i}]scale=${width}:${height}:flags=lanczos:in_color_matrix=bt601:out_color_matrix=bt709:out_range=tv,format=yuv420p[cut${i}]`,
  );
  let [lastsS, before] = [cuts[0].seconds, "cut0"];
  const fades = cuts.slice(1).map(({ seconds }, i) => {
    const fade = `[${before}][cut${i + 1}]xfade=duration=${fadeS}:offset=${lastsS - fadeS}[film${i + 1}]`;
    [lastsS, before] = [lastsS - fadeS + seconds, `film${i + 1}`];
    return fade;
  });
  const picture = ["-filter_complex", [...scaled, ...fades].join(";"), "-map", `[${before}]`];
  const colours = ["-colorspace", "bt709", "-color_primaries", "bt709", "-color_trc", "bt709"];
  const codec = [
    "-c:v",
    "libx264",
    "-pix_fmt",
    "yuv420p",
    "-preset",
    "slower",
    "-b:v",
    `${kbits}k`,
    "-g",
    `${4 * framesPerS}`,
    ...colours,
  ];
  const passes = [
    ["-f", "null", "-"],
    ["-movflags", "+faststart", file],
  ];
  for (const [i, target] of passes.entries()) {
    const encoder = spawn(
      "ffmpeg",
      [
        "-v",
        "error",
        "-y",
        ...inputs,
        ...picture,
        ...codec,
        "-pass",
        `${i + 1}`,
        "-passlogfile",
        `${file}.pass`,
        ...target,
      ],
      { stdio: "inherit" },
    );
    const [code] = (await once(encoder, "exit")) as [number | null];
    if (code !== 0) throw new Error(`ffmpeg ended with ${code}`);
  }
}
