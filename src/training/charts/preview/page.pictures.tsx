// Every chart with a made-up ride of 40 minutes, and the picture that riders share of it.
import { useEffect, useRef, useState } from "react";
import { createRoot } from "react-dom/client";
import { formatDate } from "../../../i18n/format";
import "../../../ui/styles/index.css";
import { analyzeRide } from "../../analysis/rideAnalysis";
import { dayStart, weekStart } from "../../analysis/calendar";
import type { PersonalBests } from "../../analysis/powerCurves";
import { trainingLoad } from "../../analysis/trainingLoad";
import { drawShareImage } from "../../export/shareImage";
import { summarizeRide } from "../../record/samples";
import { workoutLibrary } from "../../workouts/library";
import { stepTimeline, targetAt } from "../../workouts/steps";
import { FitnessChart } from "../FitnessChart";
import { PowerCurve } from "../PowerCurve";
import { SeriesPanels } from "../SeriesPanels";
import { WeekBars } from "../WeekBars";
import { WorkoutChart } from "../WorkoutChart";
import { CadenceBins, ZoneBars } from "../ZoneBars";

const startedAt = new Date(2024, 4, 12, 18, 30).getTime();
const wave = (s: number, lengthS: number) => Math.sin((s / lengthS) * 2 * Math.PI);
const ride = summarizeRide(
  { id: "1", kind: "world", title: "Falkenjoch, und noch ein langer Name dazu", startedAt, ftpW: 240 },
  Array.from({ length: 2400 }, (_, s) => ({
    s,
    powerW: Math.max(0, Math.round(200 + 90 * wave(s, 610) + 40 * wave(s, 37) + (s % 600 < 20 ? 350 : 0))),
    cadenceRpm: Math.round(88 + 9 * wave(s, 240)),
    heartRateBpm: s < 200 ? null : Math.round(145 + 15 * wave(s - 60, 610)),
    speedMs: 8.5,
    distanceM: s * 8.5,
    gradePct: 2,
    altM: 120 + 120 * wave(s, 2400),
    gear: 9,
  })),
);
const analysis = analyzeRide(ride, 240, 185);
const bests: PersonalBests = Object.fromEntries(
  Object.entries(analysis.bests).map(([durationS, watts]) => [
    durationS,
    { watts: Math.round((watts ?? 210) * 1.08), rideId: "0", startedAt },
  ]),
);
const days = trainingLoad(
  Array.from({ length: 60 }, (_, i) => ({
    startedAt: dayStart(startedAt, -2 * i),
    tss: 40 + 60 * Math.abs(wave(i, 11)),
  })),
  startedAt,
  90,
);
const weeks = Array.from({ length: 12 }, (_, i) => ({
  start: weekStart(startedAt, i - 11),
  durationS: i === 4 ? 0 : 4000 + 2500 * i + 6000 * Math.abs(wave(i, 5)),
}));
const workout = workoutLibrary[1];
const trace = stepTimeline(workout.steps)
  .flatMap((step) =>
    Array.from({ length: step.durS }, (_, s) => [step.startS + s, targetAt(step, s) + 0.04 * wave(s, 13)] as const),
  )
  .slice(0, 640);

function Charts() {
  const [week, setWeek] = useState(weeks[11].start);
  const picture = useRef<HTMLDivElement>(null);
  useEffect(() => {
    void document.fonts.ready.then(() =>
      picture.current?.replaceChildren(drawShareImage(ride, analysis, ride.title, [300])),
    );
  }, []);
  const samples = ride.samples;
  return (
    <div className="app">
      <div className="card">
        <WorkoutChart steps={workout.steps} />
        <WorkoutChart big steps={workout.steps} position={640} trace={trace} />
      </div>
      <div className="card">
        <SeriesPanels
          durationS={ride.durationS}
          list={[
            { label: "Leistung", series: "power", unit: "W", min: 0, values: samples.map(({ powerW }) => powerW) },
            { label: "Puls", series: "heart", unit: "bpm", values: samples.map(({ heartRateBpm }) => heartRateBpm) },
            { label: "Höhe", series: "altitude", unit: "m", values: samples.map(({ altM }) => altM) },
          ]}
        />
      </div>
      <div className="card">
        <PowerCurve watts={analysis.bests} bests={bests} />
      </div>
      <div className="card">
        <FitnessChart days={days} />
      </div>
      <div className="card">
        <WeekBars
          items={weeks}
          selected={week}
          onSelect={setWeek}
          label={(start) => formatDate(start, { day: "numeric", month: "numeric" })}
          name={String}
        />
      </div>
      <div className="cards">
        <div className="card">
          <ZoneBars kind="power" seconds={analysis.zones} />
        </div>
        <div className="card">
          <ZoneBars kind="hr" seconds={analysis.hrZones} />
        </div>
        <div className="card">
          <CadenceBins seconds={analysis.cadence} />
        </div>
      </div>
      <div ref={picture} style={{ zoom: 0.5 }} />
    </div>
  );
}

document.documentElement.dataset.theme = location.search.slice(1) || "dark";
createRoot(document.getElementById("root")!).render(<Charts />);
