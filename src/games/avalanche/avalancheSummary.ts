import { translate, translateFormat, type TextKey } from "../../i18n/translate";
import type { GameSummary } from "../records";
import type { AvalancheState } from "./avalancheState";

/** Lead over the avalanche, in metres, that earns the third star after a run without crashes. */
const bigLeadM = 25;

export function avalancheStars({ result, x, length, crashes, finishGap }: AvalancheState): number {
  if (result !== "summit") return Math.min(x, length) >= 0.6 * length ? 1 : 0;
  return 1 + (crashes <= 1 ? 1 : 0) + (crashes === 0 && finishGap >= bigLeadM ? 1 : 0);
}

/** Sentence shown with the result: praise, or the one thing that would have helped most. */
export function avalancheResultNote(state: AvalancheState): string {
  const leftM = Math.max(0, Math.round(state.length - state.x));
  if (state.result !== "summit" && leftM <= 120)
    return translateFormat("So knapp: nur noch {n} m bis zum Gipfel.", { n: leftM });
  return translate(state.result === "summit" ? summitNote(state) : caughtNote(state));
}

function summitNote({ crashes, finishGap }: AvalancheState): TextKey {
  if (crashes === 0 && finishGap >= bigLeadM) return "Saubere Flucht: kein Sturz und viel Vorsprung.";
  if (crashes >= 2) return "Gipfel! Spring, wenn sich der Ring um die Taste schließt, dann bleibt mehr Vorsprung.";
  if (finishGap < 15) return "Knapp geschafft! Am Ende schiebt die Lawine nach, heb dir etwas Kraft auf.";
  return "Gipfel erreicht. Mit Extras zur rechten Zeit wird der Vorsprung größer.";
}

function caughtNote({ crashes, item, t }: AvalancheState): TextKey {
  if (crashes >= 2) return "Die Stürze kosten Tempo: drück A, wenn sich der Ring um die Taste schließt.";
  if (item) return "Du hattest noch ein Extra: Y friert die Lawine ein oder bringt Rückenwind.";
  if (t < 40) return "Tritt gleich am Anfang kräftig an, die Lawine startet nach drei Sekunden.";
  return "Halte die Leistung gleichmäßig nah an deiner FTP, an steilen Stellen nicht nachlassen.";
}

export function summarizeAvalanche(state: AvalancheState): GameSummary {
  const { result, x, length, clears, crashes, bestStreak, gems, finishGap } = state;
  const stat = (label: TextKey, value: string | number) => ({ label: translate(label), value: String(value) });
  const met = clears + crashes;
  return {
    title: translate(result === "summit" ? "Gipfel erreicht!" : "Von der Lawine erwischt"),
    stats: [
      stat("Strecke", `${Math.round(Math.min(x, length))} m`),
      stat("Sprünge", met > 0 ? `${clears}/${met}` : 0),
      stat("Beste Serie", bestStreak),
      stat("Kristalle", gems),
      result === "summit" ? stat("Vorsprung", `${Math.round(finishGap)} m`) : stat("Stürze", crashes),
    ],
    stars: avalancheStars(state),
    note: avalancheResultNote(state),
  };
}
