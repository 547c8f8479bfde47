import { CanvasTexture, SRGBColorSpace } from "three";
import { pageTurn } from "../../../core/inSlices";
import type { ArchLook } from "./archLook";

/**
 * Size of the picture, in the shape of the banner. Everything is measured in these pixels, and painted `fineness` times
 * as fine for riders who pass close by.
 */
const width = 1024;
const height = 105;
const fineness = 2;
const squarePx = Math.round(0.16 * height);
/** How far slanted edges lean to the right over the banner's whole height. */
const lean = 0.35 * height;
const widestText = 0.72 * width;
/**
 * Dark colour of the plate behind the numbers, so that these can be white: from afar, the sun makes white letters
 * bolder and eats dark ones.
 */
const plateColour = "#1c1f24";
const letters = "system-ui, Segoe UI, Roboto, sans-serif";
/** The gap before the plate and the padding in it, as shares of the letters' size. */
const plate = { gap: 0.42, padding: 0.32 };

/** Paints the banner's texture; undefined where nothing can be painted, as in tests without a page. */
export function bannerTexture(look: ArchLook, isEnd: boolean): CanvasTexture | undefined {
  if (typeof document === "undefined") return undefined;
  const canvas = Object.assign(document.createElement("canvas"), {
    width: fineness * width,
    height: fineness * height,
  });
  const context = canvas.getContext("2d");
  if (!context) return undefined;
  const texture = new CanvasTexture(canvas);
  // Painted later: a course may have many arches, and nobody sees them before the ride begins.
  void pageTurn().then(() => {
    context.scale(fineness, fineness);
    paintBanner(context, look, isEnd);
    texture.needsUpdate = true;
  });
  texture.colorSpace = SRGBColorSpace;
  texture.anisotropy = 4;
  return texture;
}

function paintBanner(context: CanvasRenderingContext2D, look: ArchLook, isEnd: boolean): void {
  context.fillStyle = look.bg;
  context.fillRect(0, 0, width, height);
  if (isEnd) paintChequers(context, look);
  else paintStripes(context, look);
  context.textBaseline = "middle";
  if (look.sub) writeWithPlate(context, look);
  else writeTitle(context, look);
}

/** Paints chequers along both edges, like a finish line. */
function paintChequers(context: CanvasRenderingContext2D, { ink }: ArchLook): void {
  context.fillStyle = ink;
  for (const top of [0, height - squarePx]) {
    for (let column = 0; column * squarePx < width; column++) {
      context.fillRect(column * squarePx, top + ((column % 2) * squarePx) / 2, squarePx, squarePx / 2);
    }
  }
}

/** Paints stripes at both ends. Between them, the text has a plain field. */
function paintStripes(context: CanvasRenderingContext2D, { bg, ink }: ArchLook): void {
  context.fillStyle = ink;
  context.globalAlpha = 0.22;
  for (let left = -height; left < width; left += height / 2) fillSlanted(context, left, 0.2 * height, 0, height);
  context.globalAlpha = 1;
  context.fillStyle = bg;
  fillSlanted(context, 0.12 * width - lean / 2, 0.76 * width, 0, height);
}

/** Fills a slanted box. `left` is where its lower edge begins. */
function fillSlanted(context: CanvasRenderingContext2D, left: number, wide: number, top: number, high: number): void {
  const leans = (lean * high) / height;
  context.beginPath();
  context.moveTo(left, top + high);
  context.lineTo(left + leans, top);
  context.lineTo(left + wide + leans, top);
  context.lineTo(left + wide, top + high);
  context.fill();
}

function writeTitle(context: CanvasRenderingContext2D, { title, ink }: ArchLook): void {
  const px = Math.round(0.6 * height);
  context.font = `900 ${px}px ${letters}`;
  const wide = context.measureText(title).width;
  if (wide > widestText) context.font = `900 ${Math.floor((px * widestText) / wide)}px ${letters}`;
  context.fillStyle = ink;
  context.textAlign = "center";
  context.fillText(title, width / 2, 0.53 * height);
}

/** Writes the title, and the numbers beside it at nearly the same size: below it, nobody could read them from 40 m. */
function writeWithPlate(context: CanvasRenderingContext2D, { title, sub, ink }: ArchLook): void {
  const measure = (px: number) => {
    context.font = `900 ${px}px ${letters}`;
    const titleWide = context.measureText(title).width;
    context.font = `800 ${0.92 * px}px ${letters}`;
    const plateWide = context.measureText(sub).width + 2 * plate.padding * px;
    return { px, titleWide, plateWide, wide: titleWide + plate.gap * px + plateWide };
  };
  let size = measure(Math.round(0.6 * height));
  if (size.wide > widestText) size = measure(Math.floor((size.px * widestText) / size.wide));
  const { px, titleWide, plateWide, wide } = size;
  const titleLeft = (width - wide) / 2;
  const plateLeft = titleLeft + titleWide + plate.gap * px;
  const plateHigh = 0.66 * height;

  context.fillStyle = plateColour;
  fillSlanted(context, plateLeft - (lean * plateHigh) / height / 2, plateWide, (height - plateHigh) / 2, plateHigh);
  context.fillStyle = ink;
  context.textAlign = "left";
  context.font = `900 ${px}px ${letters}`;
  context.fillText(title, titleLeft, 0.53 * height);
  context.font = `800 ${0.92 * px}px ${letters}`;
  context.fillText(sub, plateLeft + plate.padding * px, 0.53 * height);
}
