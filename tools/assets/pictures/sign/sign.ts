import { around, colours, disc, land, seam, stage, way } from "./emblem";
import { letters, lettersWidth } from "./letters";

const svg = (size: number, viewBox: string, content: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${size}" height="${size}" viewBox="${viewBox}"><defs>${colours}
  <clipPath id="disc">${disc}</clipPath>
  <clipPath id="left"><path d="M-100-100L${seam(3)}L-100 1200Z"/></clipPath>
  <clipPath id="right"><path d="M1200-100L${seam(0)}L-100 1200H1200Z"/></clipPath>
  </defs>${content}</svg>`;

const inDisc = (content: string) => `<g clip-path="url(#disc)">${content}</g>`;
/**
 * Draws one half of the sign. The left one reaches a little below the right one, so that no line shows between them.
 */
const half = (side: "left" | "right") => inDisc(`<g clip-path="url(#${side})">${land}</g>`);

const wordWidth = 660;
const scale = wordWidth / lettersWidth;
const wordmark = `<path fill="#eef6f4" transform="translate(${(stage - wordWidth) / 2} 936) scale(${scale})" d="${letters}"/>`;

const layer = (content: string) => svg(stage, `0 0 ${stage} ${stage}`, content);

/** The layers that the intro puts together. */
export const layers = {
  left: layer(half("left")),
  right: layer(half("right")),
  road: layer(inDisc(way)),
  wordmark: layer(wordmark),
  logo: layer(half("left") + half("right") + inDisc(way) + wordmark),
};

/**
 * The sign as in the intro's last picture, in one piece and small: the page holds it before anything else has arrived.
 */
export const sign = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${stage} ${stage}"><defs>${colours}
  <clipPath id="disc">${disc}</clipPath></defs>${inDisc(land + way)}${wordmark}</svg>`.replace(/\n\s*/g, "");

/** The round sign on a transparent ground. */
export const symbol = (size: number, room: number) => svg(size, around(room), inDisc(land + way));

/**
 * An icon that fills its square: systems cut their own shape out of it. With `room`, what the disc shows stays within
 * the middle of the icon.
 */
export const icon = (size: number, room: number) => svg(size, around(room), land + way);
