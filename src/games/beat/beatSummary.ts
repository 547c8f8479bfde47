import { clamp } from "../../core/numbers";
import { formatNumber } from "../../i18n/format";
import { translate, type TextKey } from "../../i18n/translate";
import type { GameSummary } from "../records";
import type { BeatState } from "./beatState";

export function beatAccuracy({ perfect, good, miss }: Pick<BeatState, "perfect" | "good" | "miss">): number {
  const judged = perfect + good + miss;
  return judged > 0 ? (perfect + 0.5 * good) / judged : 0;
}

export const beatBandShare = ({ bandTime, t }: Pick<BeatState, "bandTime" | "t">): number =>
  clamp(bandTime / Math.max(1, t), 0, 1);

/** Mean timing error of the hits in seconds, below 0 if they came early. */
export const beatMeanOffset = ({ offSum, hits }: Pick<BeatState, "offSum" | "hits">): number =>
  hits > 0 ? offSum / hits : 0;

export function beatStars(state: BeatState): number {
  const quality = 0.7 * beatAccuracy(state) + 0.3 * beatBandShare(state);
  return quality >= 0.88 ? 3 : quality >= 0.72 ? 2 : quality >= 0.5 ? 1 : 0;
}

const tips = {
  praise: "Stark: sauber im Takt und im Band. Probier die nächste Stufe.",
  early: "Du drückst meist etwas zu früh. Warte, bis die Note die Linie berührt.",
  late: "Du drückst meist etwas zu spät. Drück, sobald die Note die Linie berührt.",
  band: "Halte die Trittfrequenz im grünen Band: dort zählt jeder Treffer doppelt.",
  fever: "Zünde das Fieber mit Z, sobald die Anzeige voll ist: doppelte Punkte.",
  combo: "Lange Serien vervielfachen die Punkte bis ×4. Lieber sicher als schnell.",
  precise: "Für drei Sterne: mehr Perfekt-Treffer, genau auf der Linie drücken.",
  practice: "Tipp: erst auf Leicht spielen und auf den Grundschlag achten.",
} as const satisfies Readonly<Record<string, TextKey>>;

/** Chooses the tip shown with the result: the one thing that would have helped most. */
export function beatCoachKey(state: BeatState): keyof typeof tips {
  const stars = beatStars(state);
  const offsetS = beatMeanOffset(state);
  if (stars === 3) return "praise";
  if (state.hits >= 10 && Math.abs(offsetS) > 0.035 && state.good > 0.4 * state.perfect)
    return offsetS < 0 ? "early" : "late";
  if (beatBandShare(state) < 0.6) return "band";
  if (state.feverIdle > 12 || (state.feverUses === 0 && state.t > 60)) return "fever";
  if (beatAccuracy(state) >= 0.6 && state.bestCombo < 24) return "combo";
  return stars === 2 ? "precise" : "practice";
}

export function summarizeBeat(state: BeatState): GameSummary {
  const stars = beatStars(state);
  const stat = (label: TextKey, value: string | number) => ({ label: translate(label), value: String(value) });
  const percent = (share: number) => `${formatNumber(100 * share)} %`;
  return {
    title: translate(stars === 3 ? "Taktgefühl!" : stars === 2 ? "Gut gespielt" : "Weiter üben"),
    stats: [
      stat("Treffsicherheit", percent(beatAccuracy(state))),
      stat("Perfekt", state.perfect),
      stat("Gut", state.good),
      stat("Daneben", state.miss),
      stat("Beste Kombo", state.bestCombo),
      stat("Im Band", percent(beatBandShare(state))),
    ],
    stars,
    note: translate(tips[beatCoachKey(state)]),
  };
}
