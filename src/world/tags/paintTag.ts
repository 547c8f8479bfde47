import { jerseyPath } from "../../core/jerseyPath";
import type { MarkKind } from "../../core/rideEvents";

/** All lengths of a tag's drawing are in units of its own, 100 of them from top to bottom. */
export const tagHeight = 100;
const font = { size: 62, least: 46, step: 4, middle: 53 };
const room = 444;
const mostWide = 508;
const edge = 30;
const jersey = { scale: 2.5, apart: 64, after: 8, top: 20 };
/** The green dot and rim that say "online" all over the program. */
const presence = { colour: "#4fe0a0", radius: 15, after: 18, rim: 6 };
const colours: Record<MarkKind, string> = { sprint: "#3ecf7a", kom: "#f06363" };
const fontOf = (size: number) => `700 ${size}px system-ui, "Segoe UI", Roboto, sans-serif`;

/** The text, or as much of its beginning as fits with "…" after it. */
export function shortened(text: string, widest: number, widthOf: (text: string) => number): string {
  if (widthOf(text) <= widest) return text;
  const characters = Array.from(text);
  const cut = (count: number) => `${characters.slice(0, count).join("").trimEnd()}…`;
  let fits = 0;
  for (let tooMany = characters.length; tooMany - fits > 1;) {
    const middle = (fits + tooMany) >> 1;
    if (widthOf(cut(middle)) <= widest) fits = middle;
    else tooMany = middle;
  }
  return cut(fits);
}

/**
 * Draws a name with its jerseys, and that of a real person with the sign of those who are online, as large as `pixels`
 * for each unit. Returns its width in units, or undefined where nothing can be drawn.
 */
export function paintTag(
  canvas: HTMLCanvasElement,
  name: string,
  marks: readonly MarkKind[],
  isPerson: boolean,
  pixels: number,
): number | undefined {
  const pen = canvas.getContext("2d");
  if (!pen) return undefined;
  const signWide = isPerson ? 2 * presence.radius + presence.after : 0;
  const marksWide = signWide + (marks.length > 0 ? marks.length * jersey.apart + jersey.after : 0);
  const widest = room - marksWide;
  const widthOf = (text: string) => pen.measureText(text).width;
  let { size } = font;
  pen.font = fontOf(size);
  while (size > font.least && widthOf(name) > widest)
    pen.font = fontOf((size = Math.max(font.least, size - font.step)));
  const text = shortened(name, widest, widthOf);
  const wide = Math.min(mostWide, Math.ceil(widthOf(text)) + marksWide + 2 * edge);

  // A new size makes the canvas forget everything.
  canvas.width = Math.round(wide * pixels);
  canvas.height = Math.round(tagHeight * pixels);
  pen.scale(canvas.width / wide, canvas.height / tagHeight);
  pen.lineJoin = "round";
  pen.fillStyle = "rgb(12 15 20 / 0.58)";
  pen.beginPath();
  pen.roundRect(0, 0, wide, tagHeight, tagHeight / 2);
  pen.fill();
  if (isPerson) {
    pen.strokeStyle = pen.fillStyle = presence.colour;
    pen.lineWidth = presence.rim;
    pen.beginPath();
    pen.roundRect(presence.rim / 2, presence.rim / 2, wide - presence.rim, tagHeight - presence.rim, tagHeight / 2);
    pen.stroke();
    pen.beginPath();
    pen.arc(edge + presence.radius, tagHeight / 2, presence.radius, 0, 2 * Math.PI);
    pen.fill();
  }

  const shape = new Path2D(jerseyPath);
  marks.forEach((mark, i) => {
    pen.save();
    pen.translate(edge + signWide + i * jersey.apart, jersey.top);
    pen.scale(jersey.scale, jersey.scale);
    pen.lineWidth = 1.6;
    pen.strokeStyle = "rgb(0 0 0 / 0.8)";
    pen.stroke(shape);
    pen.fillStyle = colours[mark];
    pen.fill(shape);
    pen.restore();
  });

  pen.font = fontOf(size);
  pen.textBaseline = "middle";
  pen.lineWidth = 10;
  pen.strokeStyle = "rgb(0 0 0 / 0.85)";
  pen.strokeText(text, edge + marksWide, font.middle);
  pen.fillStyle = "#fff";
  pen.fillText(text, edge + marksWide, font.middle);
  return wide;
}
