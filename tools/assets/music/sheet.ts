import { addTile, type Sheet } from "../look/tiles";

/** The whole loop, and its end before its start. */
export const sheet: Sheet = async (files) => {
  for (const file of files) {
    const bytes = await (await fetch(`/assets/${file}`)).arrayBuffer();
    const music = await new OfflineAudioContext(2, 1, 44_100).decodeAudioData(bytes);
    const samples = music.getChannelData(0);
    addTile(`${file}: ${music.duration.toFixed(2)} s`, wave(samples, 1560));
    const seamS = 0.02 * music.sampleRate;
    addTile("20 ms on both sides of the seam", wave(Float32Array.of(...samples.slice(-seamS), ...samples.slice(0, seamS)), 1560));
  }
};

function wave(samples: Float32Array, width: number): HTMLCanvasElement {
  const height = 220;
  const canvas = Object.assign(document.createElement("canvas"), { width, height });
  const pen = canvas.getContext("2d")!;
  pen.fillStyle = "#8ff3e3";
  for (let x = 0; x < width; x++) {
    const part = samples.subarray(Math.floor(x / width * samples.length), Math.max(Math.floor((x + 1) / width * samples.length), Math.floor(x / width * samples.length) + 1));
    const [low, high] = part.reduce(([least, most], value) => [Math.min(least, value), Math.max(most, value)], [1, -1]);
    pen.fillRect(x, height / 2 * (1 - high), 1, Math.max(1, height / 2 * (high - low)));
  }
  return canvas;
}
