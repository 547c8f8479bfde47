import { isNative } from "../../core/platform";
import { translate, translateFormat } from "../../i18n/translate";
import { browserNames, currentEnvironment, osNames, type Environment } from "../diagnostics/environment";
import { useDeviceHints } from "./useDeviceHints";

/** Says whether the devices can work, and what helps when they can't. */
export function DeviceHelpCard() {
  const hints = useDeviceHints();
  const env = currentEnvironment(isNative());
  const level = hints.some((hint) => hint.level === "error") ? "bad" : hints.length > 0 ? "warn" : "ok";
  const isRadioOff = hints.some(({ id }) => id === "bt-off");
  const about = [
    ...(hints.length > 0 ? placeNames(env) : []),
    ...(env.bluetooth === "ok" && !isRadioOff ? [translate("Bluetooth verfügbar")] : []),
  ];
  return (
    <div className={`device-help${level === "ok" ? "" : ` banner ${level}`}`} aria-live="polite">
      <p className="device-help-head">
        <span className={`dot ${level}`} />
        <b>
          {hints.length === 0
            ? translate("Alles bereit")
            : hints.length === 1
              ? translate("1 Hinweis")
              : translateFormat("{n} Hinweise", { n: hints.length })}
        </b>
        <span className="note">{about.join(" · ")}</span>
      </p>
      {hints.length > 0 && (
        <ul>
          {hints.map(({ id, level: tone, title, text }) => (
            <li key={id} className={tone}>
              <b>{title}</b> {text}
            </li>
          ))}
        </ul>
      )}
    </div>
  );
}

function placeNames({ browser, os }: Environment): string[] {
  return browser === "app" ? [translate("App")] : [browserNames[browser], osNames[os]].filter(Boolean);
}
