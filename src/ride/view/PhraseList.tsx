import { useEffect, useEffectEvent } from "react";
import { translate } from "../../i18n/translate";
import { chatPhrase } from "../../online/groups/rideTexts";
import { takeKeys } from "../../ui/navigation/keyTakers";
import { useHubAction } from "../../ui/useTrainerHub";
import { phrasePicks } from "../online/greetingRules";
import type { PhrasePicker } from "./usePhrasePicker";

const closesMs = 8000;

/** List of phrases to say. It closes by itself after a while, since its keys and buttons are needed for the ride. */
export function PhraseList({ line, pick, say }: PhrasePicker & { line: number }) {
  const close = useEffectEvent(() => pick(null));
  useEffect(() => {
    const timer = setTimeout(() => close(), closesMs);
    return () => clearTimeout(timer);
  }, [line]);
  // Takes Escape before the ride does, which would pause.
  useEffect(
    () =>
      takeKeys(({ key }) => {
        if (key === "Escape") close();
        return key === "Escape";
      }),
    [],
  );
  useHubAction((action) => {
    const { length } = phrasePicks;
    if (action === "up") pick((line + length - 1) % length);
    else if (action === "down") pick((line + 1) % length);
    else if (action === "back") pick(null);
    else return false;
    return true;
  });
  return (
    <ol className="rx-picker" aria-label={translate("Sprüche")}>
      {phrasePicks.map((phrase, i) => (
        <li key={phrase}>
          <button type="button" aria-current={i === line || undefined} onClick={() => say(i)}>
            <kbd>{i + 1}</kbd>
            {chatPhrase(phrase)}
          </button>
        </li>
      ))}
    </ol>
  );
}
