import { translate } from "../../i18n/translate";
import type { Workout } from "../records";
import { coolStep, repeatSteps, restStep, sprintStep, steadyStep, warmStep, workStep } from "./makeSteps";

/** All workouts of the library, in the order in which riders see them. */
export const workoutLibrary: readonly Workout[] = [
  {
    id: "ausrollen",
    category: "recovery",
    name: () => translate("Ausrollen"),
    description: () => translate("Ganz locker treten, Beine lockern, Kopf frei bekommen."),
    steps: [warmStep(5, 0.4, 0.5), steadyStep(1200, 0.52, 90), coolStep(5, 0.5, 0.4)],
  },
  {
    id: "kurz-und-gut",
    category: "mixed",
    name: () => translate("Kurz und gut"),
    description: () => translate("Zwanzig Minuten mit drei kurzen Spitzen. Ideal, wenn wenig Zeit ist."),
    steps: [
      warmStep(5, 0.45, 0.65),
      ...repeatSteps(3, workStep(60, 1, 95), restStep(60, 0.55)),
      steadyStep(240, 0.75),
      coolStep(5),
    ],
  },
  {
    id: "langer-atem",
    category: "endurance",
    name: () => translate("Langer Atem"),
    description: () => translate("Eine Stunde gleichmäßige Grundlage mit einem kurzen, flotten Abschnitt."),
    steps: [warmStep(), steadyStep(1200, 0.68, 88), steadyStep(300, 0.72, 95), steadyStep(900, 0.7, 88), coolStep(10)],
  },
  {
    id: "zone2-45",
    category: "zone",
    name: () => translate("Zone 2 halten"),
    description: () => translate("45 Minuten ruhig in Zone 2. Baut Ausdauer auf, ohne müde zu machen."),
    steps: [warmStep(5, 0.45, 0.6), steadyStep(2100, 0.65, 88), coolStep(5, 0.6, 0.45)],
  },
  {
    id: "kurbelkreise",
    category: "endurance",
    name: () => translate("Kurbelkreise"),
    description: () => translate("Grundlage mit wechselnder Trittfrequenz für einen runden Tritt."),
    steps: [
      warmStep(),
      ...repeatSteps(5, steadyStep(120, 0.65, 90), steadyStep(60, 0.65, 105), steadyStep(60, 0.6, 80)),
      steadyStep(300, 0.7, 95),
      coolStep(10),
    ],
  },
  {
    id: "tempomacher",
    category: "tempo",
    name: () => translate("Tempomacher"),
    description: () => translate("Drei lange Blöcke im zügigen Tempo. Fordernd, aber gut machbar."),
    steps: [warmStep(), ...repeatSteps(3, workStep(720, 0.82, 90), restStep(180, 0.55)), coolStep()],
  },
  {
    id: "suesser-punkt",
    category: "sweetspot",
    name: () => translate("Süßer Punkt"),
    description: () => translate("Dreimal zehn Minuten knapp unter der Schwelle. Viel Wirkung pro Minute."),
    steps: [warmStep(), ...repeatSteps(3, workStep(600, 0.9, 90), restStep(300)), coolStep()],
  },
  {
    id: "doppelter-punkt",
    category: "sweetspot",
    name: () => translate("Doppelter Süßer Punkt"),
    description: () => translate("Zweimal zwanzig Minuten am süßen Punkt. Der Klassiker für mehr Ausdauerleistung."),
    steps: [warmStep(), workStep(1200, 0.88, 90), restStep(300), workStep(1200, 0.9, 90), coolStep()],
  },
  {
    id: "schwellenarbeit",
    category: "threshold",
    name: () => translate("Schwellenarbeit"),
    description: () => translate("Vier Blöcke an der Schwelle. Gleichmäßig fahren, nicht zu schnell anfangen."),
    steps: [warmStep(), ...repeatSteps(4, workStep(480, 1, 92), restStep(240)), coolStep()],
  },
  {
    id: "wechselspiel",
    category: "threshold",
    name: () => translate("Wechselspiel"),
    description: () => translate("Knapp unter und knapp über der Schwelle im Wechsel. Lehrt, Spitzen wegzustecken."),
    steps: [
      warmStep(),
      ...repeatSteps(3, ...repeatSteps(3, workStep(120, 0.95, 90), workStep(60, 1.1, 95)), restStep(300)),
      coolStep(),
    ],
  },
  {
    id: "bergtreppe",
    category: "threshold",
    name: () => translate("Bergtreppe"),
    description: () => translate("Stufen wie an einem langen Anstieg, mit niedriger Trittfrequenz für Kraft."),
    steps: [
      warmStep(),
      ...repeatSteps(
        2,
        workStep(300, 0.8, 75),
        workStep(300, 0.88, 72),
        workStep(300, 0.95, 70),
        workStep(300, 1.02, 70),
        restStep(300, 0.5, 90),
      ),
      coolStep(),
    ],
  },
  {
    id: "lungenbrenner",
    category: "vo2",
    name: () => translate("Lungenbrenner"),
    description: () => translate("Fünfmal drei Minuten hart. Für eine höhere Spitzenleistung."),
    steps: [
      warmStep(10, 0.45, 0.75),
      workStep(30, 1.1),
      restStep(90),
      ...repeatSteps(5, workStep(180, 1.18, 100), restStep(180)),
      coolStep(),
    ],
  },
  {
    id: "dreissig-dreissig",
    category: "vo2",
    name: () => translate("Dreißig-Dreißig"),
    description: () => translate("Kurze, harte Abschnitte mit gleich langen Pausen. Zwei Sätze."),
    steps: [
      warmStep(10, 0.45, 0.75),
      ...repeatSteps(10, workStep(30, 1.2, 100), restStep(30)),
      restStep(300),
      ...repeatSteps(10, workStep(30, 1.2, 100), restStep(30)),
      coolStep(),
    ],
  },
  {
    id: "funkenflug",
    category: "sprint",
    name: () => translate("Funkenflug"),
    description: () => translate("Acht Sprints von 15 Sekunden mit langer Erholung. Volle Kraft, sauberer Tritt."),
    steps: [
      warmStep(10, 0.45, 0.75),
      workStep(20, 1.3, 105),
      restStep(100),
      ...repeatSteps(8, sprintStep(15, 2, 110), restStep(225, 0.5, 90)),
      coolStep(),
    ],
  },
  {
    id: "pyramide",
    category: "vo2",
    name: () => translate("Pyramide"),
    description: () => translate("Eins, zwei, drei, vier und wieder zurück. Gleich lange Pausen."),
    steps: [
      warmStep(),
      ...[1, 2, 3, 4, 3, 2, 1].flatMap((minutes) => [workStep(minutes * 60, 1.08, 95), restStep(minutes * 60)]),
      coolStep(),
    ],
  },
];

/** Finds a workout of the library. Zones held for a chosen time aren't in it. */
export const findWorkout = (id: string): Workout | undefined => workoutLibrary.find((workout) => workout.id === id);
