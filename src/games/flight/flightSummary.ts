import { formatNumber } from "../../i18n/format";
import { translate, type TextKey } from "../../i18n/translate";
import type { GameSummary } from "../records";
import type { FlightState } from "./flightState";

export function flightStars({ ringsHit, ringsPassed, crashes }: FlightState): number {
  if (ringsPassed === 0) return 0;
  const share = ringsHit / ringsPassed;
  const stars = share >= 0.92 ? 3 : share >= 0.78 ? 2 : share >= 0.55 ? 1 : 0;
  return Math.max(0, stars - (crashes >= 3 ? 1 : 0));
}

/** Sentence shown with the result: praise, or the one thing that would have helped most. */
export function flightTip(state: FlightState, stars: number): string {
  return translate(tipOf(state, state.ringsPassed - state.ringsHit, stars));
}

function tipOf(
  { ringsPassed, ringsHit, perfects, crashes, missLow, missHigh }: FlightState,
  misses: number,
  stars: number,
): TextKey {
  if (ringsPassed === 0) return "Tritt an: mehr Leistung lässt den Flieger steigen.";
  if (stars === 3 && crashes === 0) return "Makelloser Flug! Versuch die nächste Stufe.";
  if (crashes >= 2 && 2 * crashes >= misses)
    return "Gewittern mit ↑ oder ↓ ausweichen, die Lücke liegt auf dem Weg zum Ring.";
  if (misses >= 2) {
    if (missLow >= 2 * missHigh) return "Früher Leistung aufbauen: der Flieger steigt mit Verzögerung.";
    if (missHigh >= 2 * missLow) return "Früher nachlassen: der Flieger sinkt mit Verzögerung.";
    return "Auf die Wattzahl am nächsten Ring achten.";
  }
  if (ringsHit > 0 && perfects / ringsHit < 0.4) return "Für den Perfekt-Bonus genau die Wattzahl am Ring treffen.";
  return "Starker Flug! Lange Serien heben den Multiplikator.";
}

export function summarizeFlight(state: FlightState): GameSummary {
  const { ringsHit, ringsPassed, bestCombo, perfects, crashes } = state;
  const stars = flightStars(state);
  const stat = (label: TextKey, value: string | number) => ({ label: translate(label), value: String(value) });
  return {
    title: translate(stars === 3 ? "Meisterflug!" : stars === 2 ? "Starker Flug" : "Gelandet"),
    stats: [
      stat("Ringe", `${ringsHit}/${ringsPassed}`),
      stat("Ringe getroffen", `${formatNumber(ringsPassed > 0 ? (100 * ringsHit) / ringsPassed : 0)} %`),
      stat("Beste Kombo", bestCombo),
      stat("Perfekt", perfects),
      stat("Gewitter", crashes),
    ],
    stars,
    note: flightTip(state, stars),
  };
}
