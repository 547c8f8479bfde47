import { fillPolygon, type Ctx } from "../../kit/paint";
import { hexToRgba, hudPalette } from "../../kit/palette";
import type { FlightLayout } from "../flightLayout";
import { flightCoral, flightGold, type FlightPalette } from "./flightPalettes";
import { fillBlob } from "./shapes";

/** Height of the airfield's picture above the strip, in units of the glider. */
export const airfieldAbove = 6;

export const airfieldSize = ({ w, h, groundY, gliderSize }: FlightLayout) => ({
  w: 0.95 * w,
  h: airfieldAbove * gliderSize + 0.4 * (h - groundY),
});

/** A mown strip between flags, a windsock and a hangar. */
export function paintAirfield(
  ctx: Ctx,
  w: number,
  h: number,
  { gliderSize: s }: FlightLayout,
  palette: FlightPalette,
): void {
  const far = airfieldAbove * s;
  const slant = 2.2 * (h - far);
  const stripes = 9;
  const length = w - slant;
  for (let k = 0; k < stripes; k++) {
    const [from, to] = [(k / stripes) * length, ((k + 1) / stripes) * length + 0.5];
    fillPolygon(ctx, k % 2 === 0 ? palette.ground.lit : palette.grass[0], [
      [slant + from, far],
      [slant + to, far],
      [to, h],
      [from, h],
    ]);
  }
  const edge = palette.stars ? flightGold : hudPalette.white;
  const marks = 12;
  for (let k = 0; k <= marks; k++) {
    const x = (k / marks) * length;
    if (palette.stars)
      for (const [atX, y] of [
        [slant + x, far],
        [x, h - 0.3 * s],
      ])
        fillBlob(ctx, atX, y, 0.9 * s, 0.9 * s, (alpha) => hexToRgba(edge, alpha), 0.8);
    ctx.fillStyle = edge;
    ctx.fillRect(slant + x - 0.12 * s, far - 0.2 * s, 0.24 * s, 0.3 * s);
    ctx.fillRect(x, h - 0.4 * s, 0.5 * s, 0.3 * s);
    if (k % 2 === 0) paintFlag(ctx, slant + x, far, s, k % 4 === 0 ? flightCoral : hudPalette.teal);
  }
  paintWindsock(ctx, 0.47 * w, far, s);
  paintHangar(ctx, 0.66 * w, far, s, palette);
}

function paintPole(ctx: Ctx, x: number, y: number, height: number, width: number): void {
  ctx.fillStyle = "#e9edf4";
  ctx.fillRect(x - width / 2, y - height, width, height);
}

function paintFlag(ctx: Ctx, x: number, y: number, s: number, colour: string): void {
  paintPole(ctx, x, y, 2.2 * s, 0.12 * s);
  fillPolygon(ctx, colour, [
    [x, y - 2.2 * s],
    [x - 1.1 * s, y - 1.85 * s],
    [x, y - 1.5 * s],
  ]);
}

function paintWindsock(ctx: Ctx, x: number, y: number, s: number): void {
  paintPole(ctx, x, y, 5.2 * s, 0.18 * s);
  for (let k = 0; k < 5; k++) {
    const [a, b] = [0.55 - 0.07 * k, 0.55 - 0.07 * (k + 1)];
    const [from, to, drop] = [x - 0.6 * k * s, x - 0.6 * (k + 1) * s, 0.1 * k * s];
    fillPolygon(ctx, k % 2 === 0 ? flightCoral : hudPalette.white, [
      [from, y + drop - (5 + a) * s],
      [to, y + drop - (4.95 + b) * s],
      [to, y + drop - (4.85 - b) * s],
      [from, y + drop - (4.95 - a) * s],
    ]);
  }
}

function paintHangar(ctx: Ctx, x: number, y: number, s: number, { stars, rock }: FlightPalette): void {
  const half = 4.2 * s;
  const roof = (grown: number) => {
    ctx.beginPath();
    ctx.ellipse(x, y - 1.8 * s, half + grown, 2.6 * s + grown, 0, Math.PI, 2 * Math.PI);
    ctx.lineTo(x + half + grown, y);
    ctx.lineTo(x - half - grown, y);
    ctx.fill();
  };
  ctx.fillStyle = stars ? rock.lit : flightCoral;
  roof(0.3 * s);
  ctx.fillStyle = stars ? rock.base : "#f3e6d6";
  roof(0);
  ctx.fillStyle = stars ? flightGold : rock.shade;
  ctx.fillRect(x - 2.7 * s, y - 2.7 * s, 5.4 * s, 2.7 * s);
  ctx.fillStyle = stars ? "rgba(80,50,20,0.5)" : "rgba(255,255,255,0.12)";
  for (let k = 0; k < 4; k++) ctx.fillRect(x + (1.35 * k - 2.7) * s, y - 2.7 * s, 0.08 * s, 2.7 * s);
}
