import { CatmullRomCurve3, Vector3 } from "three";
import { lerp } from "../../../../src/core/easing";

/** Side of the stage on which the sign is put together. */
export const stage = 1024;
const centre = { x: 512, y: 436 };
const radius = 352;

/**
 * The sign's road, as shares of the stage: points on its middle, which the intro's moving light follows, and half its
 * width there. It begins outside the disc.
 */
const road = [
  [-0.3, 0.9, 0.15],
  [0.1, 0.735, 0.082],
  [0.29, 0.66, 0.056],
  [0.43, 0.625, 0.044],
  [0.6, 0.56, 0.031],
  [0.645, 0.54, 0.026],
  [0.6, 0.515, 0.017],
  [0.522, 0.5, 0.005],
] as const;

function roadPath(): string {
  const curve = new CatmullRomCurve3(
    road.map(([x, y, half]) => new Vector3(x, y, half)),
    false,
    "centripetal",
  );
  const middle = curve.getPoints(90);
  const side = (sign: 1 | -1) =>
    middle.map((point, i) => {
      const [before, after] = [middle[Math.max(0, i - 1)], middle[Math.min(i + 1, middle.length - 1)]];
      const [dx, dy] = [after.x - before.x, after.y - before.y];
      // The road is seen at a slant: where it runs across the view, it looks thinner.
      const across = Math.hypot(dx, dy * 1.9) || 1;
      return [point.x + (sign * point.z * -dy * 1.9) / across, point.y + (sign * point.z * 0.52 * dx) / across];
    });
  const outline = [...side(1), ...side(-1).reverse()].map(
    ([x, y]) => `${(x * stage).toFixed(1)} ${(y * stage).toFixed(1)}`,
  );
  return `M${outline.join("L")}Z`;
}

const gradient = (id: string, from: string, to: string, [x1, y1, x2, y2]: readonly number[]) =>
  `<linearGradient id="${id}" gradientUnits="userSpaceOnUse" x1="${x1}" y1="${y1}" x2="${x2}" y2="${y2}">` +
  `<stop stop-color="${from}"/><stop offset="1" stop-color="${to}"/></linearGradient>`;

export const colours = `
  <linearGradient id="sky" gradientUnits="userSpaceOnUse" x1="0" y1="84" x2="0" y2="540">
    <stop stop-color="#0e4f5e"/><stop offset=".45" stop-color="#2a8c92"/><stop offset=".78" stop-color="#f3b98c"/><stop offset="1" stop-color="#ffcf9f"/>
  </linearGradient>
  ${gradient("lit", "#c9f7ec", "#2fa29f", [400, 190, 470, 520])}
  ${gradient("shade", "#16707c", "#0c4452", [330, 210, 250, 560])}
  ${gradient("litRight", "#8fe3d8", "#2b9797", [690, 320, 690, 540])}
  ${gradient("shadeRight", "#145f6c", "#0c4452", [790, 330, 840, 560])}
  ${gradient("near", "#0d4a57", "#062833", [0, 520, 0, 790])}
  ${gradient("meadow", "#187a80", "#0e525f", [0, 500, 0, 640])}
  ${gradient("way", "#ffffff", "#e3f4ee", [600, 500, 280, 700])}`;

/** All of the sign's picture but the road. It reaches beyond the disc, for icons that fill their square. */
export const land = `
  <path fill="url(#sky)" d="M-200-200H1224V1224H-200Z"/>
  <circle cx="611" cy="398" r="67" fill="#fff0d8"/>
  <path fill="#5fb3b0" d="M-200 470 60 400 170 430 250 380 420 450 500 420 560 462 640 408 720 440 800 392 880 430 1000 380 1224 470V700H-200Z" opacity=".75"/>
  <path fill="url(#shadeRight)" d="M742 318 775 352 790 396 846 450 872 492 1000 560H1224V760H500L690 505 700 440 720 398Z"/>
  <path fill="url(#litRight)" d="M742 318 702 372 684 384 640 446 604 470 548 520 520 545H722L706 500 724 452 712 420 738 372Z"/>
  <path fill="url(#shade)" d="M383 186 346 236 330 246 284 322 262 336 206 424 170 446 96 540-200 640V760H500L440 420 410 280Z"/>
  <path fill="url(#lit)" d="M383 186 420 244 434 252 470 322 492 340 524 410 548 430 590 500 640 545H404L376 478 402 420 366 372 392 318 368 268Z"/>
  <path fill="#f6fcf8" d="M383 186 420 244 434 252 456 295 432 284 420 312 398 280 386 322 371 290 368 268Z"/>
  <path fill="#a6dfdc" d="M383 186 346 236 330 246 303 290 332 276 338 304 356 290 371 290 368 268Z"/>
  <path fill="url(#meadow)" d="M-200 560C120 500 330 498 520 512S900 500 1224 540V800H-200Z"/>
  <path fill="url(#near)" d="M-200 640C40 560 200 566 330 590S640 640 760 592 1000 540 1224 580V1224H-200Z"/>`;

export const way = `<path fill="url(#way)" d="${roadPath()}"/>`;
export const disc = `<circle cx="${centre.x}" cy="${centre.y}" r="${radius}"/>`;

/** Line along which the sign parts into two halves: down through the pass, then under the road. */
export const seam = (shift: number) =>
  [
    [505, -50],
    [536, 300],
    [548, 500],
    ...road
      .slice(1)
      .reverse()
      .map(([x, y]) => [x * stage, y * stage]),
    [-60, 800],
  ]
    .map(([x, y]) => `${x + shift} ${y}`)
    .join("L");

/**
 * The square around the disc, as an SVG's view box. `room` says how much wider than the disc it is, as a share of the
 * disc's width.
 */
export function around(room: number): string {
  const half = radius * lerp(1, 2, room);
  return `${centre.x - half} ${centre.y - half} ${2 * half} ${2 * half}`;
}
