import type { ControllerDriver, ControllerSide, ControllerSnapshot } from "../../core/records";
import { translate, translateFormat, translateMessage, type TextKey } from "../../i18n/translate";
import { StatusPill } from "../../ui/StatusPill";
import { useTrainerHub } from "../../ui/useTrainerHub";
import { HandlebarController } from "../controllers/handlebarController";
import { ControllerPad } from "./ControllerPad";
import { KeyGrid } from "./KeyGrid";

const sideNames: Readonly<Record<ControllerSide, TextKey>> = {
  left: "links",
  right: "rechts",
  unknown: "Seite unbekannt",
};
const modeNames = { "": "", klar: "unverschlüsselt", verschlüsselt: "verschlüsselt" } as const;

export function ControllerPanel({ controller }: { controller: ControllerDriver }) {
  const hub = useTrainerHub();
  const { side, battery, state } = controller;
  const name = translateMessage(controller.name);
  const snapshot = hub.snapshots.get(controller) ?? { side, pressed: new Set(), analogLR: 0, analogUD: 0 };
  return (
    <div className="controller-panel" role="group" aria-label={`${name} ${translate(sideNames[side])}`}>
      <div className="row">
        <span className="controller-side">{translate(sideNames[side])}</span>
        <StatusPill state={state} />
      </div>
      <p className="note" title={tooltip(controller)}>
        {battery === null ? name : `${name} · ${translateFormat("Akku {p} %", { p: battery })}`}
      </p>
      <Keys controller={controller} snapshot={snapshot} />
      <div className="actions">
        <button type="button" className="btn" onClick={() => void controller.vibrate(250)}>
          {translate("Vibrieren")}
        </button>
        <button type="button" className="btn" onClick={() => void hub.removeController(controller)}>
          {translate("Trennen")}
        </button>
      </div>
    </div>
  );
}

function Keys({ controller, snapshot }: { controller: ControllerDriver; snapshot: ControllerSnapshot }) {
  const { side } = controller;
  if (!(controller instanceof HandlebarController)) return <KeyGrid controller={controller} snapshot={snapshot} />;
  const kind = isClickController(controller) ? "click" : side;
  if (kind === "unknown") return <p>{translate("Drück eine Taste, dann erkennt die App die Seite.")}</p>;
  return <ControllerPad key={kind} kind={kind} pressed={snapshot.pressed} paddle={snapshot.analogLR} />;
}

/** Whether this is the small round controller, which only shifts. */
export function isClickController({ advert: { model }, name }: HandlebarController): boolean {
  return model === "click" || model === "click2" || /click/i.test(name);
}

function tooltip(controller: ControllerDriver): string | undefined {
  if (!(controller instanceof HandlebarController)) return undefined;
  const {
    mode,
    advert: { model },
  } = controller;
  const how = modeNames[mode];
  return [how && translate(how), model === "unknown" ? "" : model].filter(Boolean).join(" · ") || undefined;
}
