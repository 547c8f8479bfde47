import { roundTo } from "../../core/numbers";
import { formatNumber } from "../../i18n/format";
import { translate, translateFormat, type TextKey } from "../../i18n/translate";
import { headlineDurations, movingMean } from "../analysis/power";
import type { RideAnalysis } from "../analysis/rideAnalysis";
import { durationLabel, formatDateTime, formatDuration, formatKm, numberOrDash } from "../analysis/rideTexts";
import { downsampleMean } from "../charts/series";
import { themeColors, type ThemeColors } from "../charts/themeColors";
import type { RideRecord } from "../records";

const width = 1080;
const height = 1350;
const margin = 72;
const innerWidth = width - 2 * margin;

interface TextStyle {
  weight: number;
  size: number;
  colour: string;
  align?: CanvasTextAlign;
}

/** Draws the ride as one picture to share. */
export function drawShareImage(
  ride: RideRecord,
  analysis: RideAnalysis,
  title: string,
  newDurations: readonly number[],
): HTMLCanvasElement {
  const canvas = document.createElement("canvas");
  canvas.width = width;
  canvas.height = height;
  // The canvas is only read, never shown. Reading it back from the graphics card would take longer than drawing it in
  // main memory.
  const context = canvas.getContext("2d", { willReadFrequently: true });
  if (context) new ShareImage(context, themeColors()).draw(ride, analysis, title, newDurations);
  return canvas;
}

class ShareImage {
  constructor(
    private readonly context: CanvasRenderingContext2D,
    private readonly colours: ThemeColors,
  ) {}

  draw(ride: RideRecord, analysis: RideAnalysis, title: string, newDurations: readonly number[]): void {
    const { text, dim, accent } = this.colours;
    this.#background();
    this.#text("Tarnwell", margin, 104, { colour: accent, weight: 800, size: 34 });
    this.#text(formatDateTime(ride.startedAt), width - margin, 104, {
      colour: dim,
      weight: 600,
      size: 30,
      align: "right",
    });
    this.#text(
      title,
      margin,
      200,
      this.#fitting(title, { colour: text, weight: 800, size: 64 }, innerWidth, 44),
      innerWidth,
    );
    this.#keyFigures(analysis);
    this.#furtherFigures(analysis);
    this.#power(ride, analysis.avgPowerW);
    this.#zones(analysis.zones);
    headlineDurations.forEach((durationS, i) =>
      this.#best(margin + i * 239, durationS, analysis.bests[durationS], newDurations.includes(durationS)),
    );
    this.#text(translate("Gefahren mit Tarnwell"), width / 2, 1286, {
      colour: dim,
      weight: 650,
      size: 28,
      align: "center",
    });
  }

  #background(): void {
    const {
      context,
      colours: { bg, accent },
    } = this;
    context.fillStyle = bg;
    context.fillRect(0, 0, width, height);
    const glow = context.createRadialGradient(972, 80, 40, 972, 80, 760);
    glow.addColorStop(0, accent);
    glow.addColorStop(1, "transparent");
    this.#through(0.22, () => {
      context.fillStyle = glow;
      context.fillRect(0, 0, width, height);
    });
  }

  #keyFigures({ distanceM, durationS, avgPowerW }: RideAnalysis): void {
    const { text, dim } = this.colours;
    const figures: { label: TextKey; value: string; unit?: string }[] = [
      { label: "Strecke", value: formatKm(distanceM), unit: "km" },
      { label: "Zeit", value: formatDuration(durationS) },
      { label: "Ø Leistung", value: formatNumber(avgPowerW), unit: "W" },
    ];
    figures.forEach(({ label, value, unit }, i) => {
      const x = margin + i * 312;
      this.#label(label, x, 300, 28);
      const valueWidth = this.#text(value, x, 396, this.#fitting(value, { colour: text, weight: 800, size: 92 }, 288));
      if (unit) this.#text(unit, x + valueWidth + 10, 396, { colour: dim, weight: 700, size: 36 });
    });
  }

  #furtherFigures({ np, intensity, tss, ascentM, avgHr }: RideAnalysis): void {
    const figures: [label: TextKey, value: string][] = [
      ["NP", `${formatNumber(np)} W`],
      ["Intensität", tss > 0 ? formatNumber(intensity, 2) : "-"],
      ["Belastung", tss > 0 ? formatNumber(tss) : "-"],
      avgHr === null ? ["Höhenmeter", `${formatNumber(ascentM)} m`] : ["Ø Puls", formatNumber(avgHr)],
    ];
    figures.forEach(([label, value], i) => {
      const x = margin + i * 234;
      this.#label(label, x, 476, 24, 218);
      this.#text(value, x, 534, { colour: this.colours.text, weight: 750, size: 48 });
    });
  }

  #power({ samples }: RideRecord, avgPowerW: number): void {
    const {
      context,
      colours: { accent, card, dim, line },
    } = this;
    this.#card(margin, 600, innerWidth, 340, 28, line, 2);
    this.#label("Leistung", 104, 652, 26);
    const watts = movingMean(
      samples.map(({ powerW }) => powerW),
      Math.max(3, roundTo(samples.length / 300)),
    );
    const points = downsampleMean(watts, 400).map((powerW) => powerW ?? 0);
    if (points.length < 2) return;
    const [left, right, ground] = [104, 976, 908];
    const top = Math.max(1, ...points) * 1.08;
    const yOf = (powerW: number) => ground - (powerW / top) * 228;
    const trace = () => {
      context.beginPath();
      points.forEach((powerW, i) => context.lineTo(left + (i / (points.length - 1)) * (right - left), yOf(powerW)));
    };
    const shade = context.createLinearGradient(0, 680, 0, ground);
    shade.addColorStop(0, accent);
    shade.addColorStop(1, "transparent");
    trace();
    context.lineTo(right, ground);
    context.lineTo(left, ground);
    context.fillStyle = shade;
    this.#through(0.35, () => context.fill());
    trace();
    context.lineJoin = "round";
    this.#stroke(accent, 4);

    const y = yOf(avgPowerW);
    context.beginPath();
    context.moveTo(left, y);
    context.lineTo(right, y);
    context.setLineDash([10, 10]);
    this.#stroke(dim, 2);
    context.setLineDash([]);
    const [average, textY] = [translateFormat("Ø {w} W", { w: formatNumber(avgPowerW) }), Math.max(700, y - 10)];
    // Plate behind the words, since the curve may run there.
    context.font = this.#font({ weight: 650, size: 24 });
    const plateWidth = context.measureText(average).width + 20;
    context.beginPath();
    context.roundRect(right + 10 - plateWidth, textY - 26, plateWidth, 34, 8);
    context.fillStyle = card;
    this.#through(0.88, () => context.fill());
    this.#text(average, right, textY, { colour: dim, weight: 650, size: 24, align: "right" });
  }

  #zones(seconds: readonly number[]): void {
    const { context, colours } = this;
    this.#label("Zeit in Zonen", margin, 978, 24);
    const total = seconds.reduce((sum, each) => sum + each, 0);
    if (total <= 0) return;
    context.save();
    context.beginPath();
    context.roundRect(margin, 994, innerWidth, 30, 15);
    context.clip();
    let x = margin;
    seconds.forEach((each, zone) => {
      const barWidth = (each / total) * innerWidth;
      context.fillStyle = colours.zones[zone];
      // The half pixel closes the seam to the next bar.
      if (each > 0) context.fillRect(x, 994, barWidth + 0.5, 30);
      x += barWidth;
    });
    context.restore();
  }

  #best(x: number, durationS: number, watts: number | null, isNew: boolean): void {
    const { text, dim, accent, line } = this.colours;
    this.#card(x, 1082, 219, 136, 22, isNew ? accent : line, isNew ? 4 : 2);
    const span = durationLabel(durationS);
    this.#text(isNew ? translateFormat("{span} · neu", { span }) : span, x + 22, 1126, {
      colour: isNew ? accent : dim,
      weight: 700,
      size: 24,
    });
    const valueWidth = this.#text(numberOrDash(watts), x + 22, 1192, { colour: text, weight: 800, size: 52 });
    if (watts !== null) this.#text("W", x + 22 + valueWidth + 8, 1192, { colour: dim, weight: 700, size: 26 });
  }

  #label(label: TextKey, x: number, y: number, size: number, maxWidth?: number): void {
    this.#text(translate(label).toUpperCase(), x, y, { colour: this.colours.dim, weight: 650, size }, maxWidth);
  }

  /**
   * Returns the style with the largest size, down to `smallest`, at which the text fits. Otherwise the time of a ride
   * over an hour would run into its watts.
   */
  #fitting(text: string, style: TextStyle, maxWidth: number, smallest = 1): TextStyle {
    const { context } = this;
    let { size } = style;
    // Tried out one size after the other: some systems round the width of each letter, so half the size isn't half as
    // wide.
    const isTooWide = () => {
      context.font = this.#font({ ...style, size });
      return context.measureText(text).width > maxWidth;
    };
    while (size > smallest && isTooWide()) size--;
    return { ...style, size };
  }

  #font({ weight, size }: Pick<TextStyle, "weight" | "size">): string {
    return `${weight} ${size}px ${this.colours.font}`;
  }

  /** Writes a text and returns its width. */
  #text(text: string, x: number, y: number, style: TextStyle, maxWidth = Infinity): number {
    const { context } = this;
    context.font = this.#font(style);
    context.fillStyle = style.colour;
    context.textAlign = style.align ?? "left";
    const shown = ellipsizeText(context, text, maxWidth);
    context.fillText(shown, x, y);
    return context.measureText(shown).width;
  }

  #card(
    x: number,
    y: number,
    cardWidth: number,
    cardHeight: number,
    radius: number,
    edge: string,
    edgeWidth: number,
  ): void {
    const { context } = this;
    context.beginPath();
    context.roundRect(x, y, cardWidth, cardHeight, radius);
    context.fillStyle = this.colours.card;
    context.fill();
    this.#stroke(edge, edgeWidth);
  }

  #stroke(colour: string, lineWidth: number): void {
    this.context.strokeStyle = colour;
    this.context.lineWidth = lineWidth;
    this.context.stroke();
  }

  #through(opacity: number, paint: () => void): void {
    this.context.globalAlpha = opacity;
    paint();
    this.context.globalAlpha = 1;
  }
}

/** Cuts a text so that it fits, in the context's font. */
export function ellipsizeText(
  context: Pick<CanvasRenderingContext2D, "measureText">,
  text: string,
  maxWidth: number,
): string {
  if (context.measureText(text).width <= maxWidth) return text;
  const characters = Array.from(text);
  while (characters.length > 1 && context.measureText(`${characters.join("")}...`).width > maxWidth) characters.pop();
  return `${characters.join("").trimEnd()}...`;
}

export async function canvasToPng(canvas: HTMLCanvasElement): Promise<Uint8Array<ArrayBuffer>> {
  const picture = await new Promise<Blob | null>((resolve) => {
    canvas.toBlob(resolve, "image/png");
  });
  if (!picture) throw new Error("Bild konnte nicht erzeugt werden");
  return new Uint8Array(await picture.arrayBuffer());
}
