import { translate, translateAs, type TextKey } from "../../i18n/translate";
import type { StepKind, WorkoutCategory } from "../records";

const categories: Record<WorkoutCategory, TextKey> = {
  recovery: "Erholung",
  endurance: "Grundlage",
  zone: "Zone halten",
  tempo: "Tempo",
  sweetspot: "Sweet Spot",
  threshold: "Schwelle",
  vo2: "VO2max",
  sprint: "Sprints",
  mixed: "Gemischt",
};

const kinds: Record<Exclude<StepKind, "work">, TextKey> = {
  warm: "Einfahren",
  rest: "Erholung",
  cool: "Ausfahren",
  steady: "Gleichmäßig",
  sprint: "Sprint",
};

export const categoryName = (category: WorkoutCategory): string => translate(categories[category]);
export const stepKindName = (kind: StepKind): string =>
  kind === "work" ? translateAs("Belastung", "effort") : translate(kinds[kind]);
