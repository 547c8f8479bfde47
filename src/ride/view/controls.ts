import { useState } from "react";
import { loadSavedDevices } from "../../devices/savedDevices";
import { translate, type TextKey } from "../../i18n/translate";
import { useMediaQuery } from "../../ui/useMediaQuery";
import { canMove, hasPad, useHubValue } from "../../ui/useTrainerHub";
import { rideKeys } from "./rideKeys";

export interface KeyHint {
  id: string;
  /** The controller's button for it; `held` if it has to be held down. */
  pad?: { glyph: string; style: "a" | "b" | "y" | "shift" | "wide"; held?: boolean };
  key?: string;
}

const labels = {
  pause: "Pause",
  steer: "Lenken, Abzweig wählen",
  gears: "Schalten",
  chart: "Verlauf ein/aus",
  window: "Zeitraum 5 oder 10 min",
  ergToggle: "Feste Watt an/aus",
  ergStep: "Watt ändern (feste Watt)",
  greet: "Grüßen",
  say: "Sprüche",
  boost: "Windschatten",
  view: "Ansicht wechseln",
} as const satisfies Record<string, TextKey>;

export const keyHintLabel = (id: string): string => translate(labels[id as keyof typeof labels]);

/** What the buttons and keys do: `collect` in a ride with rings, `erg` where fixed watts are allowed. */
export function keyHints({ collect, erg }: { collect: boolean; erg: boolean }): KeyHint[] {
  return [
    { id: "pause", pad: { glyph: "B", style: "b" }, key: "Esc" },
    { id: "steer", pad: { glyph: "◀▶", style: "wide" }, key: rideKeys.steer.caps },
    { id: "gears", pad: { glyph: "±", style: "shift" }, key: rideKeys.gears.caps },
    { id: "chart", pad: { glyph: collect ? "▲" : "▲ Y", style: "wide" }, key: rideKeys.chart.caps },
    { id: "window", pad: { glyph: "▼", style: "wide" } },
    ...(erg
      ? ([
          { id: "ergToggle", key: rideKeys.ergToggle.caps },
          { id: "ergStep", pad: { glyph: "▲▼", style: "wide" }, key: rideKeys.ergStep.caps },
        ] satisfies KeyHint[])
      : []),
    { id: "greet", pad: { glyph: "A", style: "a" }, key: "G" },
    { id: "say", pad: { glyph: "A", style: "a", held: true }, key: "T" },
    ...(collect
      ? ([{ id: "boost", pad: { glyph: "Y", style: "y" }, key: rideKeys.boost.caps }] satisfies KeyHint[])
      : []),
    { id: "view", pad: { glyph: "Z", style: "wide" }, key: rideKeys.view.caps },
  ];
}

const ownsPad = () => (loadSavedDevices().controllers ?? []).some(({ name }) => canMove(name));

/** What the rider can press: a handlebar controller, also one that sleeps, and the keys of a keyboard. */
export function useControlKinds(): { pad: boolean; keys: boolean } {
  const [isSaved] = useState(ownsPad);
  return { pad: useHubValue(hasPad) || isSaved, keys: useMediaQuery("(pointer: fine)") };
}
