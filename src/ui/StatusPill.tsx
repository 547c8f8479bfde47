import type { DeviceState } from "../core/records";
import { translate, type TextKey } from "../i18n/translate";

const looks: Record<DeviceState, { text: TextKey; style: string }> = {
  idle: { text: "Nicht verbunden", style: "" },
  connecting: { text: "Verbinde ...", style: " warn" },
  connected: { text: "Verbunden", style: " ok" },
  reconnecting: { text: "Verbinde neu ...", style: " warn" },
  error: { text: "Fehler", style: " bad" },
};

export function StatusPill({ state }: { state: DeviceState }) {
  const { text, style } = looks[state];
  return <span className={`pill${style}`}><span className="dot" />{translate(text)}</span>;
}
