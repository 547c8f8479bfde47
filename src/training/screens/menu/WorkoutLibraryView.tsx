import { useState } from "react";
import { defaultSettings } from "../../../core/settings";
import { translate, translateFormat } from "../../../i18n/translate";
import { useSettings } from "../../../ui/useSettings";
import { WorkoutChart } from "../../charts/WorkoutChart";
import type { WorkoutCategory } from "../../records";
import { workoutLibrary } from "../../workouts/library";
import { categoryName } from "../../workouts/names";
import { zoneWorkout } from "../../workouts/zoneWorkout";
import type { Go } from "./trainingView";
import { WorkoutMeta } from "./WorkoutMeta";

type Filter = "all" | WorkoutCategory;
const libraryFilterOrder: readonly Filter[] = [
  "all",
  "recovery",
  "endurance",
  "zone",
  "tempo",
  "sweetspot",
  "threshold",
  "vo2",
  "sprint",
  "mixed",
];
const filters = libraryFilterOrder.filter(
  (filter) => filter === "all" || workoutLibrary.some(({ category }) => category === filter),
);
const zoneExample = zoneWorkout(1, 45).steps;

export function WorkoutLibraryView({ go }: { go: Go }) {
  const { ftpW } = useSettings();
  const [shown, setShown] = useState<Filter>("all");
  const isShown = (category: WorkoutCategory) => shown === "all" || shown === category;
  return (
    <>
      <div className="chips" role="group" aria-label={translate("Art")}>
        {filters.map((filter) => (
          <button key={filter} type="button" aria-pressed={filter === shown} onClick={() => setShown(filter)}>
            {filter === "all" ? translate("Alle") : categoryName(filter)}
          </button>
        ))}
      </div>
      <p className="note">
        {translate("TSS und Ø Watt zählen harte Abschnitte stärker als lockere.")}
        {/* Riders who never entered or measured their FTP should know that all watts are only a guess. */}
        {ftpW === defaultSettings.ftpW &&
          ` ${translateFormat("Gerechnet mit einer FTP von {w} W, dem Startwert für alle. Deine eigene misst ein FTP-Test, oder du trägst sie im Training unter „Deine Werte“ ein.", { w: ftpW })}`}
      </p>
      <div className="cards workout-cards">
        {isShown("zone") && (
          <button type="button" className="card workout-card" onClick={() => go({ v: "zone" })}>
            <h3>{translate("Zone halten")}</h3>
            <p>{translate("Wähle eine Leistungszone und die Dauer. Die App hält die Zone für dich.")}</p>
            <WorkoutChart steps={zoneExample} />
            <span className="workout-meta">
              <span className="category">{translate("Eigene Einheit")}</span>
            </span>
          </button>
        )}
        {workoutLibrary
          .filter(({ category }) => isShown(category))
          .map((workout) => (
            <button
              key={workout.id}
              type="button"
              className="card workout-card"
              onClick={() => go({ v: "workout", w: workout })}
            >
              <h3>{workout.name()}</h3>
              <p>{workout.description()}</p>
              <WorkoutChart steps={workout.steps} />
              <WorkoutMeta workout={workout} ftpW={ftpW} />
            </button>
          ))}
      </div>
    </>
  );
}
