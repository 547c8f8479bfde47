import { loudness } from "../../../tests/tools/loudness";
import { spectrogram } from "../../listening/spectrum";
import { addTile, type Sheet } from "../look/tiles";

const height = 260;
const pixelsPerS = 240;
const widest = 1500;

/**
 * Each sound as a spectrogram, 50 Hz to 16 kHz and 70 dB deep, with its length and loudness; loops also across their
 * seam.
 */
export const soundSheet: Sheet = async (files) => {
  for (const file of files) {
    const bytes = await (await fetch(`/assets/${file}`)).arrayBuffer();
    const sound = await new OfflineAudioContext(2, 1, 44_100).decodeAudioData(bytes);
    const sides = Array.from({ length: sound.numberOfChannels }, (_, side) => sound.getChannelData(side));
    const { lufs, loudestLufs, peakDb } = loudness(sides.length === 1 ? [sides[0], sides[0]] : sides, sound.sampleRate);
    const width = Math.min(widest, Math.max(60, Math.round(sound.duration * pixelsPerS)));
    const middle = sides[0].map((sample, i) => (sample + sides[sides.length - 1][i]) / 2);
    const levels = `${lufs.toFixed(1)} LUFS, loudest ${loudestLufs.toFixed(1)}, peak ${peakDb.toFixed(1)} dB`;
    addTile(
      `${file}: ${sound.duration.toFixed(2)} s, ${sides.length === 1 ? "mono" : "stereo"}, ${levels}`,
      canvasOf(spectrogram(middle, sound.sampleRate, width, height), width),
    );
    if (!/loop|so_(amb|music_street)_/.test(file)) continue;
    const around = Math.round(1.5 * sound.sampleRate);
    const seam = Float32Array.from([...middle.slice(-around), ...middle.slice(0, around)]);
    addTile("1.5 s on both sides of the seam", canvasOf(spectrogram(seam, sound.sampleRate, 700, height), 700));
  }
};

function canvasOf(grey: Uint8Array, width: number): HTMLCanvasElement {
  const canvas = Object.assign(document.createElement("canvas"), { width, height });
  const picture = new ImageData(width, height);
  grey.forEach((level, i) => picture.data.set([level, level, level, 255], 4 * i));
  canvas.getContext("2d")!.putImageData(picture, 0, 0);
  return canvas;
}
