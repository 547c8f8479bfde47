import { formatNumber } from "../../i18n/format";
import { translate, translateFormat, type TextKey } from "../../i18n/translate";
import type { GameSummary } from "../records";
import type { HeatResult, SprintState } from "./sprintState";

const meanPlace = (results: readonly HeatResult[]) =>
  results.reduce((sum, { place }) => sum + place, 0) / Math.max(1, results.length);

export function sprintStars({ results, wins }: SprintState): number {
  if (results.length === 0) return 0;
  if (wins >= 2) return Math.min(3, wins);
  return wins === 1 || meanPlace(results) <= 2 ? 1 : 0;
}

/** The smallest gap to the winner of a lost heat. */
function closestLossS(results: readonly HeatResult[]): number {
  return Math.min(
    ...results.filter(({ place }) => place > 1).map(({ times: [own, ...others] }) => own - Math.min(...others)),
  );
}

/** Sentence shown with the result: praise, or the one thing that would have helped most. */
export function sprintTip(state: SprintState): string {
  const missingS = closestLossS(state.results);
  const key = tipOf(state, missingS);
  return key === closeTip ? translateFormat(key, { s: formatNumber(missingS, 2) }) : translate(key);
}

const closeTip = "Knapp! Nur {s} s haben zum Sieg gefehlt.";

function tipOf({ results, wins, effSum, effN, boosts, draftMeters }: SprintState, missingS: number): TextKey {
  const heats = results.length;
  if (heats === 0) return "Tritt beim grünen Licht sofort an.";
  if (wins === heats) return "Perfekt: jeden Lauf gewonnen.";
  if (effN > 0 && effSum / effN < 0.9) return "Tipp: Schalte so, dass die Nadel im grünen Bereich bleibt.";
  if (boosts < heats) return "Tipp: Heb dir den Antritt (Y) für die letzten 150 m auf.";
  if (draftMeters < 30 * heats) return "Tipp: Fahr dicht hinter einen Gegner und scher dann aus. Das gibt Schwung.";
  if (missingS < 0.5) return closeTip;
  return wins > 0
    ? "Starke Sprints! Mit etwas mehr Druck am Ende geht noch mehr."
    : "Tipp: Bleib im Windschatten, bis das Ziel nah ist, dann alles geben.";
}

export function summarizeSprint(state: SprintState): GameSummary {
  const { results, wins, draftMeters } = state;
  const heats = results.length;
  const bestS = Math.min(...results.map(({ times }) => times[0]));
  return {
    title: translate(
      heats > 0 && wins === heats ? "Alle Läufe gewonnen!" : wins > 0 ? "Starke Sprints!" : "Rennen beendet",
    ),
    stats: [
      { label: translate("Siege"), value: `${wins}/${heats}` },
      { label: translate("Ø Platz"), value: formatNumber(meanPlace(results), 1) },
      { label: translate("Bester Lauf"), value: heats > 0 ? `${formatNumber(bestS, 1)} s` : "-" },
      { label: translate("Windschatten"), value: `${Math.round(draftMeters)} m` },
    ],
    stars: sprintStars(state),
    note: sprintTip(state),
  };
}
