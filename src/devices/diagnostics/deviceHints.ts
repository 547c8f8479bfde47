import type { DeviceLogEntry } from "../../core/deviceLog";
import type { DeviceState } from "../../core/records";
import { translate, type TextKey } from "../../i18n/translate";
import type { Environment } from "./environment";

/** Something that keeps devices from working, and what the rider can do. */
export interface DeviceHint {
  id: string;
  level: "error" | "warn" | "info";
  title: string;
  text: string;
}

/** Times are in ms, `connectedMs` since the state was first seen. */
export interface HintInput {
  env: Environment;
  /** Whether Bluetooth is switched on; null while unknown. */
  btOn: boolean | null;
  otherTabs: number;
  log: readonly DeviceLogEntry[];
  /** Milliseconds since 1970, as in `log`. */
  now: number;
  /** Null without a trainer, or with a simulated one. */
  trainer: { state: DeviceState; connectedMs: number; sampleAgoMs: number } | null;
  heartRate: { state: DeviceState; connectedMs: number; bpm: number | null } | null;
}

const shortWindowMs = 60_000;
const longWindowMs = 120_000;
const quietTrainerMs = 12_000;
const quietStrapMs = 20_000;

const wrongBrowser = hint(
  "env",
  "error",
  "Dieser Browser kann kein Bluetooth",
  "Öffne Tarnwell in Chrome oder Edge. Ohne Geräte geht der Simulator.",
);
const environmentHints = {
  ios: hint(
    "env",
    "error",
    "Kein Bluetooth auf iPhone und iPad",
    "Öffne Tarnwell in der kostenlosen App Bluefy, oder teste mit dem Simulator.",
  ),
  firefox: wrongBrowser,
  safari: wrongBrowser,
  none: wrongBrowser,
  insecure: hint("env", "error", "Unsichere Adresse", "Bluetooth geht nur über eine sichere Adresse mit https."),
  flag: hint(
    "env",
    "warn",
    "Bluetooth ist im Browser abgeschaltet",
    "In Chrome die Adresse chrome://flags öffnen, „Experimental Web Platform features“ einschalten und neu starten.",
  ),
};
const braveFlag = hint(
  "env",
  "warn",
  "Bluetooth ist im Browser abgeschaltet",
  "In Brave die Adresse brave://flags öffnen, „Web Bluetooth“ einschalten und neu starten. Einfacher: Chrome oder Edge.",
);

/**
 * Hints for the rider, the most basic cause first. Rules only look at the present and at the last two minutes of the
 * log, so a hint goes by itself once its cause has gone.
 */
export function deviceHints(input: HintInput): DeviceHint[] {
  const rules = [tabsHint, environmentHint, radioHint, trainerHint, controllerHint, lossHint, pulseHint];
  const found = rules.flatMap((rule) => rule(input) ?? []);
  return found.map(({ id, level, title, text }) => ({ id, level, title: translate(title), text: translate(text) }));
}

type Rule = (input: HintInput) => ReturnType<typeof hint> | undefined;

function hint(id: string, level: DeviceHint["level"], title: TextKey, text: TextKey) {
  return { id, level, title, text };
}

const tabsHint: Rule = ({ otherTabs }) =>
  otherTabs > 0
    ? hint(
        "tabs",
        "error",
        "Tarnwell ist doppelt offen",
        "Schließe die anderen Tabs mit Tarnwell. Sonst blockieren sich die Bluetooth-Verbindungen.",
      )
    : undefined;

const environmentHint: Rule = ({ env: { bluetooth, browser } }) => {
  if (bluetooth === "ok") return undefined;
  return bluetooth === "flag" && browser === "brave" ? braveFlag : environmentHints[bluetooth];
};

const radioHint: Rule = ({ btOn }) =>
  btOn === false ? hint("bt-off", "error", "Bluetooth ist aus", "Schalte Bluetooth am Gerät ein.") : undefined;

const trainerHint: Rule = (input) => {
  const { trainer } = input;
  const hasTimedOut = recent(input, shortWindowMs).some(
    ({ source, text }) => source === "Trainer" && text.includes("keine Antwort nach"),
  );
  if (hasTimedOut && trainer?.state !== "connected") {
    return hint(
      "trainer-silent",
      "error",
      "Trainer antwortet nicht",
      "Schließe andere Apps und Tabs, die den Trainer nutzen (auch am Handy). Schalte Bluetooth aus und wieder ein, nimm den Trainer kurz vom Strom und verbinde neu.",
    );
  }
  const isQuiet =
    trainer?.state === "connected" && trainer.connectedMs > quietTrainerMs && trainer.sampleAgoMs > quietTrainerMs;
  return isQuiet
    ? hint(
        "trainer-quiet",
        "warn",
        "Keine Messwerte vom Trainer",
        "Tritt kurz in die Pedale. Kommt weiter nichts, trenne den Trainer und verbinde neu.",
      )
    : undefined;
};

const controllerHint: Rule = (input) => {
  const isSilent = recent(input, shortWindowMs).some(
    ({ source, text }) => source.startsWith("Controller") && text.includes("antwortet nicht"),
  );
  return isSilent
    ? hint(
        "ctrl-silent",
        "warn",
        "Controller antwortet nicht",
        "Drück eine Taste am Controller, bis das Licht blinkt. Dann neu wählen.",
      )
    : undefined;
};

const lossHint: Rule = (input) => {
  const losses = recent(input, longWindowMs).filter(({ text }) => text.includes("Verbindung verloren"));
  return losses.length >= 3
    ? hint(
        "drops",
        "warn",
        "Verbindung bricht ab",
        "Stell den Rechner oder das Handy näher an die Geräte und prüfe die Akkus. USB-3-Geräte und WLAN-Router in der Nähe stören Bluetooth.",
      )
    : undefined;
};

const pulseHint: Rule = ({ heartRate }) =>
  heartRate?.state === "connected" && heartRate.connectedMs > quietStrapMs && !heartRate.bpm
    ? hint("hr-none", "info", "Noch kein Puls", "Feuchte die Elektroden des Gurts an und leg ihn eng an.")
    : undefined;

const recent = ({ log, now }: HintInput, windowMs: number) => log.filter(({ t }) => now - t <= windowMs);
