import { CanvasTexture, SRGBColorSpace } from "three";
import { seededRandom } from "../../../core/random";
import { formatNumber } from "../../../i18n/format";
import { type TextKey, translate, translateFormat } from "../../../i18n/translate";
import type { Junction, Side } from "../../records";
import type { SignpostSite } from "./signpostSites";
import type { SignpostStyle } from "./signpostStyles";

const width = 640;
const height = 205;
/** Length of the arrow's tip. */
const tipPx = 115.2;

const kindNames: Readonly<Record<Junction["kind"], TextKey>> = {
  loop: "Schleife",
  climb: "Bergvariante",
  short: "Abkürzung",
};

export const signpostLines = ({ kind, lapM }: Pick<SignpostSite, "kind" | "lapM">): [kind: string, lap: string] => [
  translate(kindNames[kind]),
  translateFormat("Runde: {km} km", { km: formatNumber(lapM / 1000, 1) }),
];

/** Paints a signpost's board. Undefined where nothing can be painted. */
export function signpostTexture(style: SignpostStyle, site: SignpostSite): CanvasTexture | undefined {
  if (typeof document === "undefined") return undefined;
  const canvas = Object.assign(document.createElement("canvas"), { width, height });
  const context = canvas.getContext("2d");
  if (!context) return undefined;
  paintSignpost(context, style, site.side, signpostLines(site), 977 + 31 * site.junction);
  const texture = new CanvasTexture(canvas);
  texture.colorSpace = SRGBColorSpace;
  texture.anisotropy = 4;
  return texture;
}

export function paintSignpost(
  context: CanvasRenderingContext2D,
  { text, background, rim }: SignpostStyle,
  side: Side,
  [kind, lap]: readonly [string, string],
  seed: number,
): void {
  context.fillStyle = background;
  context.fillRect(0, 0, width, height);
  if (rim) {
    context.strokeStyle = rim;
    context.lineWidth = 10;
    context.strokeRect(side > 0 ? 12 : tipPx, 12, width - tipPx - 12, height - 24);
  } else {
    paintGrain(context, seededRandom(seed));
  }
  const [left, right] = side > 0 ? [20, width - tipPx - 4] : [tipPx + 4, width - 20];
  context.fillStyle = text;
  context.textAlign = "center";
  context.textBaseline = "middle";
  const write = (line: string, weight: number, share: number, y: number) => {
    const font = (px: number) => `${weight} ${px}px system-ui, sans-serif`;
    const px = Math.round(share * height);
    context.font = font(px);
    const most = right - left - 16;
    const measured = context.measureText(line).width;
    if (measured > most) context.font = font(Math.floor((px * most) / measured));
    context.fillText(line, (left + right) / 2, y * height);
  };
  write(kind, 700, 0.4, 0.38);
  write(lap, 600, 0.26, 0.76);
}

function paintGrain(context: CanvasRenderingContext2D, random: () => number): void {
  context.strokeStyle = "rgba(40, 22, 10, 0.28)";
  for (let line = 0; line < 14; line++) {
    const y = height * random();
    context.lineWidth = 1 + 2 * random();
    context.beginPath();
    context.moveTo(0, y);
    context.bezierCurveTo(
      0.3 * width,
      y + 14 * (random() - 0.5),
      0.6 * width,
      y + 14 * (random() - 0.5),
      width,
      y + 10 * (random() - 0.5),
    );
    context.stroke();
  }
}
