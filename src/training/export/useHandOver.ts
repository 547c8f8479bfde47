import { useState } from "react";
import { translate } from "../../i18n/translate";
import { exportResultMessage, type SaveOutcome } from "./handOff";

/** Hands files to the rider, and says how that went. */
export function useHandOver() {
  const [isBusy, setBusy] = useState(false);
  const [message, setMessage] = useState<{ text: string; ok: boolean }>();
  const handOver = async (hand: () => Promise<SaveOutcome>) => {
    setBusy(true);
    try {
      setMessage(exportResultMessage(await hand()));
    } catch (error) {
      console.warn("Datei nicht gespeichert", error);
      setMessage({ text: translate("Das hat nicht geklappt. Bitte noch einmal versuchen."), ok: false });
    } finally {
      setBusy(false);
    }
  };
  return { isBusy, message, setMessage, handOver };
}
