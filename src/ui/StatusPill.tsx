import type { DeviceState } from "../core/records";
import { translate, type TextKey } from "../i18n/translate";

const looks: Record<DeviceState, { text: TextKey; style: string }> = {
  idle: { text: "Nicht verbunden", style: "" },
  connecting: { text: "Verbinde ...", style: " warn" },
  connected: { text: "Verbunden", style: " ok" },
  reconnecting: { text: "Verbinde neu ...", style: " warn" },
  error: { text: "Fehler", style: " bad" },
};

export const stateText = (state: DeviceState): string => translate(looks[state].text);

export function StatusPill({ state }: { state: DeviceState }) {
  return (
    <span className={`pill${looks[state].style}`}>
      <span className="dot" />
      {stateText(state)}
    </span>
  );
}
