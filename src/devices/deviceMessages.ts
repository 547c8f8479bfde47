import { formatNumber } from "../i18n/format";
import { translate, translateFormat, translateMessage, type TextKey } from "../i18n/translate";
import { errorText } from "./bluetooth/timeout";

const common = [
  // Browsers open their chooser only after a click or a key, not after a controller's button.
  { signs: /user gesture/i, text: "Das geht nur mit Maus, Finger oder Tastatur." },
  { signs: /disabled|not enabled|ausgeschaltet/i, text: "Bluetooth ist ausgeschaltet. Bitte einschalten." },
  { signs: /permission|denied/i, text: "Die App darf Bluetooth nicht nutzen. Bitte in den Einstellungen erlauben." },
  { signs: /timeout|timed out/i, text: "Gerät antwortet nicht. Näher herangehen und erneut versuchen." },
];

/**
 * Puts common Bluetooth errors into German. All other messages stay as they are, such as those of the program's own
 * drivers.
 */
export function bluetoothErrorText(error: unknown): string {
  const text = errorText(error);
  return common.find(({ signs }) => signs.test(text))?.text ?? text;
}

/** English messages of browsers about a radio that is off, or a device that is off or out of range. */
const fromBrowsers: readonly { signs: RegExp; text: TextKey }[] = [
  { signs: /no bluetooth radio/i, text: "Bluetooth ist ausgeschaltet. Bitte einschalten." },
  {
    signs: /when connecting to the device|connection (attempt )?failed|no longer in range/i,
    text: "Gerät antwortet nicht. Näher herangehen und erneut versuchen.",
  },
];

/** Translates a message of a driver or the platform into the rider's language, if it is a known one. */
export function deviceMessage(text: string): string {
  const known = fromBrowsers.find(({ signs }) => signs.test(text));
  if (known) return translate(known.text);
  const [, step, n] = /^(.+): keine Antwort nach (\d+) s$/.exec(text) ?? [];
  return step === undefined
    ? translateMessage(text)
    : translateFormat("{step}: keine Antwort nach {n} s", { step: translateMessage(step), n });
}

const withLocalNumbers = (text: string) => text.replace(/-?\d+\.\d+/g, (number) => formatNumber(Number(number), 1));

/**
 * Translates the hub's label of a command, such as "Steigung 3.0 %": its first word is German, its decimal point
 * English.
 */
export const commandText = (label: string): string =>
  withLocalNumbers(label.replace(/^\p{L}+/u, (word) => translateMessage(word)));

/** Translates what a trainer says of itself, also ranges such as "0 bis 1000 W". */
export function trainerInfoText(text: string): string {
  const [, a, b] = /^(-?[\d.]+) bis (-?[\d.]+(?: W)?)$/.exec(text) ?? [];
  return a === undefined ? translateMessage(text) : withLocalNumbers(translateFormat("{a} bis {b}", { a, b }));
}
