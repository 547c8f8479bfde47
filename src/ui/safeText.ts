import { translate, translateFormat, type TextKey } from "../i18n/translate";

const reasons: Readonly<Partial<Record<string, TextKey>>> = {
  hidden: "App im Hintergrund",
  trainer: "Trainer verbindet neu",
  controller: "Controller verbindet neu",
};

/** What every ride says while the resistance is held low, with the hub's reason for it. */
export function safeText(reason: string): string {
  const known = reasons[reason];
  return translateFormat("Sicherheitsmodus: {r}", { r: known ? translate(known) : reason });
}
