import { clamp } from "../../../core/numbers";
import { StepRunner } from "../../../core/steps";
import { formatNumber } from "../../../i18n/format";
import { translateFormat } from "../../../i18n/translate";
import type { Ctx } from "../../kit/paint";
import { hudPalette } from "../../kit/palette";
import { makeBackCanvas } from "../../kit/sprites";
import { drawHudText } from "../../kit/text";
import type { GameView } from "../../records";
import type { SprintState } from "../sprintState";
import { atLeast, type SprintDisplay } from "./displayState";
import { placeTitle } from "./heatResults";
import { isPhotoUp, photoShownS, type PhotoFinish } from "./photoFinish";
import { paintPhoto, photoSize } from "./photoPicture";

/** Canvas on which all photos are painted: only the last one is ever seen. */
let film: ReturnType<typeof makeBackCanvas> | undefined;

/** Milliseconds of each frame for painting the photo, while the rider rolls out. */
const budgetMs = 3;

const photoCardWidth = ({ w, h, u }: SprintDisplay): number => Math.min(w - 3 * u, 40 * u, (w < h ? 0.92 : 0.7) * w);

/**
 * Goes on painting the photo. Returns true once it is there. Without a canvas there is none, and the print stays away.
 */
function develop(photo: PhotoFinish, dark: boolean, cardWidth: number): boolean {
  if (photo.painting === "wanted") {
    film ??= makeBackCanvas(photoSize.w * photoSize.scale, photoSize.h * photoSize.scale);
    if (!film) {
      photo.painting = null;
      photo.takenT = -Infinity;
      return false;
    }
    film.ctx.setTransform(photoSize.scale, 0, 0, photoSize.scale, 0, 0);
    photo.painting = new StepRunner(paintPhoto(film.ctx, photo, dark, Math.max(1, photoSize.w / cardWidth)));
  }
  if (photo.painting?.runUntil(performance.now() + budgetMs)) photo.painting = null;
  return photo.painting === null;
}

export function drawPhotoCard(ctx: Ctx, display: SprintDisplay, state: SprintState, { dark, dt }: GameView): void {
  const { photo, u, w, h } = display;
  const width = photoCardWidth(display);
  if (!isPhotoUp(photo, state) || !develop(photo, dark, width)) return;
  photo.flownS += Math.max(0, dt);
  // The print flies in a little later: first the rider sees the line go by, and who throws up their arms.
  const flown = 1 - (1 - clamp((photo.flownS - 0.8) / 0.45, 0, 1)) ** 3;
  if (flown === 0) return;
  ctx.save();
  ctx.globalAlpha = clamp((photo.takenT + photoShownS - state.t) / 0.4, 0, 1);
  ctx.translate(w / 2, 0.45 * h + ((1 - flown) * h) / 2);
  ctx.rotate(-0.04 + (1 - flown) * 0.22);
  drawPrint(ctx, photo, width, u);
  ctx.restore();
}

function drawPrint(ctx: Ctx, { place, finishS, marginS }: PhotoFinish, width: number, u: number): void {
  const height = (width * photoSize.h) / photoSize.w;
  const [left, top] = [-width / 2, -(height + 3 * u) / 2];
  const paper = (colour: string, shiftX: number, shiftY: number) => {
    ctx.fillStyle = colour;
    ctx.fillRect(left - 0.6 * u + shiftX, top - 0.6 * u + shiftY, width + 1.2 * u, height + 4.2 * u);
  };
  paper("rgba(0,0,0,0.35)", 0.4 * u, 0.5 * u);
  paper("#fbf8f1", 0, 0);
  if (film) ctx.drawImage(film.canvas, left, top, width, height);
  const isWin = place === 1;
  drawHudText(
    ctx,
    placeTitle(place),
    left + 0.3 * u,
    top + height + 2.15 * u,
    1.45 * u,
    isWin ? hudPalette.orangeDeep : "#2a2f3d",
    "left",
    900,
  );
  drawHudText(
    ctx,
    `${formatNumber(finishS, 2)} s`,
    -left - 0.3 * u,
    top + height + 1.5 * u,
    1.15 * u,
    "#2a2f3d",
    "right",
    800,
  );
  const margin = formatNumber(isWin ? Math.max(0, marginS) : Math.abs(marginS), 2);
  const verdict = isWin
    ? translateFormat("{s} s Vorsprung", { s: margin })
    : translateFormat("{s} s zurück", { s: margin });
  drawHudText(
    ctx,
    verdict,
    -left - 0.3 * u,
    top + height + 2.75 * u,
    atLeast(0.85 * u),
    isWin ? "#0e7f6f" : "#a33a2a",
    "right",
    800,
  );
  ctx.translate(0, top - 0.6 * u);
  ctx.rotate(0.05);
  ctx.fillStyle = "rgba(255,236,170,0.75)";
  ctx.fillRect(-3 * u, -0.7 * u, 6 * u, 1.4 * u);
}
