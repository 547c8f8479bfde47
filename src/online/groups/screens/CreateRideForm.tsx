import { useState, type SubmitEvent } from "react";
import { roundTo } from "../../../core/numbers";
import { translate, translateAs, translateFormat } from "../../../i18n/translate";
import { commaToPoint, scrollOn } from "../../../ui/NumberField";
import { SegmentedControl } from "../../../ui/SegmentedControl";
import { routeCatalog } from "../../../world/routes/catalog";
import { rideAscent, rideKm } from "../../../world/routes/routeFigures";
import { createRide, groupServerOffset } from "../client/groupCalls";
import { groupStore, rememberRide } from "../client/groupStore";
import type { GroupRide } from "../protocol/rides";
import { rideTitles } from "../rideTexts";
import { useRiderName, useServerNow } from "./groupHooks";
import { groupErrorText } from "./groupTexts";
import { localDateTimeText, nextHalfHourStart, parseLocalDateTime, startInWindow } from "./startTimes";

const companions = [0, 1, 2, 3, 4, 5, 6, 7, 8];
const wkgBounds = { min: 0.5, max: 6.5 };

interface Props {
  onCreated: (ride: GroupRide) => void;
  onCancel: () => void;
  onNote: (text: string) => void;
}

export function CreateRideForm({ onCreated, onCancel, onNote }: Props) {
  const name = useRiderName();
  const nowMs = useServerNow();
  // When the form was opened. The field's earliest start is counted from here, because a new `min` would empty a field
  // that is only half filled in: it only changes when the service tells another time.
  const [openedMs] = useState(Date.now);
  const [title, setTitle] = useState(0);
  const [routeId, setRouteId] = useState(routeCatalog[0].id);
  const [chosenStart, setStart] = useState<string>();
  const [wantedLaps, setLaps] = useState(1);
  const [bots, setBots] = useState(2);
  const [mode, setMode] = useState<"t" | "w">("t");
  const [lo, setLo] = useState(2);
  const [hi, setHi] = useState(2.6);
  const [isBusy, setBusy] = useState(false);

  const route = routeCatalog.find(({ id }) => id === routeId)!;
  const lapChoices = route.loop ? [...new Set([1, ...route.laps])].sort((a, b) => a - b) : [1];
  const laps = lapChoices.includes(wantedLaps) ? wantedLaps : 1;
  // Proposed anew until the rider chooses a start: the service may only now have told its time.
  const start = chosenStart ?? localDateTimeText(nextHalfHourStart(nowMs));
  const startMs = parseLocalDateTime(start);
  const isStartGood = startMs !== undefined && startMs > nowMs && startInWindow(startMs, nowMs);
  const isPaceGood = mode === "t" || (lo >= wkgBounds.min && hi <= wkgBounds.max && lo < hi);

  const submit = async (event: SubmitEvent) => {
    event.preventDefault();
    if (!isStartGood || !isPaceGood || isBusy) return;
    setBusy(true);
    const pace = mode === "t" ? { m: mode } : { m: mode, lo, hi };
    const reply = await createRide(groupStore().key, name, { title, route: routeId, start: startMs, laps, pace, bots });
    setBusy(false);
    if (!reply.ok) return onNote(groupErrorText(reply.error));
    rememberRide(reply.value);
    onCreated(reply.value);
  };

  return (
    <form className="card gr-create" noValidate onSubmit={(event) => void submit(event)}>
      <div className="fields">
        <div className="field">
          <label htmlFor="gr-title">{translate("Titel")}</label>
          <select
            id="gr-title"
            className="gr-first"
            value={title}
            onChange={({ target }) => setTitle(Number(target.value))}
          >
            {rideTitles.map((text, i) => (
              <option key={text} value={i}>
                {translate(text)}
              </option>
            ))}
          </select>
        </div>
        <div className="field">
          <label htmlFor="gr-route">{translateAs("Strecke", "route")}</label>
          <select id="gr-route" value={routeId} onChange={({ target }) => setRouteId(target.value)}>
            {routeCatalog.map((entry) => (
              <option key={entry.id} value={entry.id}>
                {entry.name()}
              </option>
            ))}
          </select>
        </div>
      </div>
      <div className="field">
        <label htmlFor="gr-start">{translate("Start")}</label>
        <input
          id="gr-start"
          type="datetime-local"
          value={start}
          min={localDateTimeText(openedMs + groupServerOffset())}
          aria-invalid={!isStartGood}
          aria-describedby={isStartGood ? undefined : "gr-start-fault"}
          onChange={({ target }) => setStart(target.value)}
        />
        {!isStartGood && (
          <span id="gr-start-fault" className="gr-fault" role="status">
            {translate("Bitte einen Zeitpunkt in den nächsten 30 Tagen wählen")}
          </span>
        )}
      </div>
      <div className="fields">
        <div className="field">
          <label htmlFor="gr-laps">{translate("Runden")}</label>
          <select
            id="gr-laps"
            value={laps}
            disabled={lapChoices.length < 2}
            onChange={({ target }) => setLaps(Number(target.value))}
          >
            {lapChoices.map((count) => (
              <option key={count} value={count}>
                {count}
              </option>
            ))}
          </select>
        </div>
        <div className="field">
          <label htmlFor="gr-bots">{translate("Begleiter")}</label>
          <select
            id="gr-bots"
            value={bots}
            aria-describedby="gr-bots-hint"
            onChange={({ target }) => setBots(Number(target.value))}
          >
            {companions.map((count) => (
              <option key={count} value={count}>
                {count === 0 ? translate("Keine") : count}
              </option>
            ))}
          </select>
          <span id="gr-bots-hint" className="note">
            {translate("Fahren bei allen mit.")}
          </span>
        </div>
      </div>
      <p className="note">
        {translateFormat("{km} km, {hm} Hm", { km: rideKm(route, laps), hm: rideAscent(route, laps) })}
      </p>
      <div className="field">
        <span className="gr-label">{translateAs("Tempo", "pace")}</span>
        <SegmentedControl
          label={translateAs("Tempo", "pace")}
          value={mode}
          onChange={setMode}
          options={[
            { value: "t", label: translate("Zusammen bleiben") },
            { value: "w", label: translate("Tempo-Spanne") },
          ]}
        />
        <span className="note">
          {translate(
            mode === "t"
              ? "Alle bleiben in der Welt beisammen, egal wie stark."
              : "Richtwert für alle, in Watt je Kilogramm.",
          )}
        </span>
      </div>
      {mode === "w" && (
        <div className="fields">
          <PaceInput id="gr-lo" label={translate("Von (W/kg)")} value={lo} onChange={setLo} />
          <PaceInput id="gr-hi" label={translate("Bis (W/kg)")} value={hi} onChange={setHi} />
        </div>
      )}
      {!isPaceGood && (
        <p className="gr-fault" role="status">
          {translate("Die untere Grenze muss kleiner als die obere sein")}
        </p>
      )}
      <div className="actions">
        <button type="submit" className="btn primary" disabled={!isStartGood || !isPaceGood} aria-disabled={isBusy}>
          {translate("Anlegen")}
        </button>
        <button type="button" className="btn" onClick={onCancel}>
          {translate("Abbrechen")}
        </button>
      </div>
    </form>
  );
}

function PaceInput({
  id,
  label,
  value,
  onChange,
}: {
  id: string;
  label: string;
  value: number;
  onChange: (wkg: number) => void;
}) {
  return (
    <div className="field">
      <label htmlFor={id}>{label}</label>
      <input
        id={id}
        type="number"
        inputMode="decimal"
        min={wkgBounds.min}
        max={wkgBounds.max}
        step={0.1}
        defaultValue={value}
        onChange={({ target }) => {
          if (Number.isFinite(target.valueAsNumber)) onChange(roundTo(target.valueAsNumber, 0.1));
        }}
        // Shows the number that counts, also after the field was emptied.
        onBlur={({ target }) => {
          target.value = String(value);
        }}
        onBeforeInput={commaToPoint}
        onWheel={scrollOn}
      />
    </div>
  );
}
