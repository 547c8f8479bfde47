// Makes a film of frames that the tool serves, with the browser's own encoder, and hands it over as a download.
import { BufferTarget, CanvasSource, Mp4OutputFormat, Output } from "mediabunny";

/** Each frame names its picture and, while scenes change, the one that goes, with the share that is left of it. */
export interface FilmOrder {
  name: string;
  frames: { picture: string; going?: string; left: number }[];
  framesPerS: number;
  size: { width: number; height: number };
  kbits: number;
}

async function picture(address: string): Promise<ImageBitmap> {
  return createImageBitmap(await (await fetch(address)).blob());
}

async function encode({ name, frames, framesPerS, size, kbits }: FilmOrder): Promise<void> {
  const canvas = new OffscreenCanvas(size.width, size.height);
  const context = canvas.getContext("2d")!;
  context.imageSmoothingQuality = "high";
  const draw = async (address: string, share: number) => {
    const image = await picture(address);
    context.globalAlpha = share;
    context.drawImage(image, 0, 0, size.width, size.height);
    image.close();
  };
  const target = new BufferTarget();
  const film = new Output({ format: new Mp4OutputFormat({ fastStart: "in-memory" }), target });
  const source = new CanvasSource(canvas, { codec: "avc", bitrate: kbits * 1000, keyFrameInterval: 4 });
  film.addVideoTrack(source, { frameRate: framesPerS });
  await film.start();
  for (const [i, { picture: shown, going, left }] of frames.entries()) {
    await draw(shown, 1);
    if (going) await draw(going, left);
    await source.add(i / framesPerS, 1 / framesPerS);
  }
  await film.finalize();
  const link = document.createElement("a");
  link.href = URL.createObjectURL(new Blob([target.buffer!], { type: "video/mp4" }));
  link.download = name;
  link.click();
}

Object.assign(window, { encode });
document.title = "ready";
