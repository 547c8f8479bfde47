import { formatNumber } from "../i18n/format";
import { translate, translateFormat, translateMessage, type TextKey } from "../i18n/translate";
import { errorText } from "./bluetooth/timeout";

const common = [
  // Of a chooser that a controller's button asked for.
  { signs: /user gesture/i, text: "Das geht nur mit Maus, Finger oder Tastatur." },
  { signs: /disabled|not enabled|ausgeschaltet/i, text: "Bluetooth ist ausgeschaltet. Bitte einschalten." },
  { signs: /permission|denied/i, text: "Die App darf Bluetooth nicht nutzen. Bitte in den Einstellungen erlauben." },
  { signs: /timeout|timed out/i, text: "Gerät antwortet nicht. Näher herangehen und erneut versuchen." },
];

/** In German. What the drivers say themselves stays as it is. */
export function bluetoothErrorText(error: unknown): string {
  const text = errorText(error);
  return common.find(({ signs }) => signs.test(text))?.text ?? text;
}

/** What browsers say in English only: of a radio, or of a device, that is off or out of range. */
const fromBrowsers: readonly { signs: RegExp; text: TextKey }[] = [
  { signs: /no bluetooth radio/i, text: "Bluetooth ist ausgeschaltet. Bitte einschalten." },
  {
    signs: /when connecting to the device|connection (attempt )?failed|no longer in range/i,
    text: "Gerät antwortet nicht. Näher herangehen und erneut versuchen.",
  },
];

/** What a driver or the platform says, in the rider's language where we know it. */
export function deviceMessage(text: string): string {
  const known = fromBrowsers.find(({ signs }) => signs.test(text));
  if (known) return translate(known.text);
  const [, step, n] = /^(.+): keine Antwort nach (\d+) s$/.exec(text) ?? [];
  return step === undefined
    ? translateMessage(text)
    : translateFormat("{step}: keine Antwort nach {n} s", { step: translateMessage(step), n });
}

const withLocalNumbers = (text: string) => text.replace(/-?\d+\.\d+/g, (number) => formatNumber(Number(number), 1));

/** A command as the trainer hub names it, like "Steigung 3.0 %": its first word is German, its point English. */
export const commandText = (label: string): string =>
  withLocalNumbers(label.replace(/^\p{L}+/u, (word) => translateMessage(word)));

/** What a trainer tells of itself. Its ranges come like "0 bis 1000 W". */
export function trainerInfoText(text: string): string {
  const [, a, b] = /^(-?[\d.]+) bis (-?[\d.]+(?: W)?)$/.exec(text) ?? [];
  return a === undefined ? translateMessage(text) : withLocalNumbers(translateFormat("{a} bis {b}", { a, b }));
}
