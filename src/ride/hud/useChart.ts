import { useEffect, useEffectEvent, useState, type RefObject } from "react";
import type { ControllerAction } from "../../core/records";
import { chartWindowsMin, loadChartPrefs, saveChartPrefs, type HudChartPrefs } from "./chartPrefs";

/** Handles a controller's action. Returns false to leave it to others. */
export type ActionHandler = (action: ControllerAction) => boolean;

interface Options {
  active: boolean;
  collect: boolean;
  handlerRef: RefObject<ActionHandler | null>;
}

/** The chart's settings, and the buttons that change them. */
export function useChart({ active, collect, handlerRef }: Options): [HudChartPrefs, (prefs: HudChartPrefs) => void] {
  const [prefs, setPrefs] = useState(loadChartPrefs);
  const change = (next: HudChartPrefs) => {
    saveChartPrefs(next);
    setPrefs(next);
  };

  const onAction = useEffectEvent<ActionHandler>((action) => {
    if (!active) return false;
    // In rides with rings, `special` fires a collected boost instead.
    if (action === "up" || (action === "special" && !collect)) change({ ...prefs, on: !prefs.on });
    else if (action === "down" && prefs.on)
      change({ ...prefs, min: chartWindowsMin[(chartWindowsMin.indexOf(prefs.min) + 1) % chartWindowsMin.length] });
    else return false;
    return true;
  });
  useEffect(() => {
    handlerRef.current = (action) => onAction(action);
    return () => {
      handlerRef.current = null;
    };
  }, [handlerRef]);
  return [prefs, change];
}
