import { clamp } from "../../core/numbers";
import { hudUnit } from "../kit/text";

/** Where things are on the screen, in layout pixels. */
export interface FlightLayout {
  hud: boolean;
  w: number;
  h: number;
  /** Units of length: `u` for effects, `hu` for the display and its texts. */
  u: number;
  hu: number;
  hudTop: number;
  /** Screen y from which banners have room. */
  topFree: number;
  /** Pixels for one unit of altitude, and for one metre of the way. */
  ppu: number;
  ppx: number;
  planeX: number;
  /** Length in pixels of one unit in the glider's drawing. */
  gliderSize: number;
  bandTop: number;
  bandBottom: number;
  groundY: number;
}

/** The flight band shows altitudes from −8 to 108. */
const bandUnits = 116;

export function flightLayout(w: number, h: number, hud: boolean): FlightLayout {
  const u = hudUnit(w, h);
  const hu = Math.max(u, 11 / 0.75);
  const button = clamp(0.032 * w, 18, 30);
  const belowButton = 16 + 1.9 * button + 6;
  const margin = 1.2 * hu;
  const isPushed = margin + 11 * hu + 8 > w / 2 - 2.8 * button;
  const hudTop = isPushed ? belowButton : margin;
  const groundY = h - Math.min(Math.max(0.16 * h, 5.5 * u), 0.3 * h);
  const reserve = Math.min(hud ? Math.max(6 * u, hudTop + 5.9 * hu) : 6 * u, 0.25 * h);
  const isWide = w > h;
  const band = Math.max(1, Math.min(Math.max(groundY - reserve, 0.2 * h) / 1.06, w * (isWide ? 0.95 : 1.5)));
  const ppu = band / bandUnits;
  const planeX = w * (isWide ? 0.3 : 0.4);
  return {
    w,
    h,
    hud,
    u,
    hu,
    hudTop,
    topFree: isPushed ? hudTop + 5.1 * hu : belowButton,
    ppu,
    ppx: Math.min(ppu, (w - planeX) / 95),
    planeX,
    gliderSize: Math.min(3.7 * ppu, w / 34),
    bandTop: groundY - band,
    bandBottom: groundY,
    groundY,
  };
}
