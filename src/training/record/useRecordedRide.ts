import { useEffect, useEffectEvent, useLayoutEffect } from "react";
import type { ControllerAction } from "../../core/records";
import { hubPage } from "../../core/trainer/hubPage";
import { pushBackHandler, runBackHandlers } from "../../ui/navigation/backStack";
import { pageFocus } from "../../ui/navigation/focus";
import { takeKeys } from "../../ui/navigation/keyTakers";
import { useHubAction } from "../../ui/useTrainerHub";
import type { RideState } from "./recordedRide";

export interface RideControls {
  /**
   * Whose keys and buttons are: the ride's while "riding", which includes a countdown; otherwise those of the menu or card over it.
   * Asked at each press, since a press may come before the screen has been drawn anew.
   */
  state: () => RideState;
  pause: () => void;
  resume: () => void;
  /** The way back before and after the ride. Without it, the screen behind is asked. */
  leave?: () => void;
  /** Every other press, except during a pause. Returns whether that did something; gear buttons get false, or nobody could shift. */
  onAction: (action: ControllerAction) => boolean;
  /** Training rides go on without anybody looking. */
  pausesHidden?: boolean;
}

/** What means the same in every ride: menu button, back and Escape pause it and go on, and while riding no press moves through menus. */
export function useRecordedRide(controls: RideControls): void {
  const { pausesHidden = false } = controls;
  const giveControls = () => pageFocus.setNavigationEnabled(controls.state() !== "riding");
  const pause = () => {
    controls.pause();
    giveControls();
  };
  const resume = () => {
    controls.resume();
    giveControls();
  };

  // At once: the next press belongs to the card that was just drawn.
  useLayoutEffect(giveControls);
  useLayoutEffect(() => () => pageFocus.setNavigationEnabled(true), []);

  const back = useEffectEvent((): boolean => {
    const state = controls.state();
    if (state === "riding") pause();
    else if (state === "paused") resume();
    else if (controls.leave) controls.leave();
    else return false;
    return true;
  });
  useEffect(() => pushBackHandler(() => back()), []);

  useHubAction((action) => {
    const state = controls.state();
    if (state === "riding" && (action === "menu" || action === "back")) pause();
    else if (state !== "paused") return controls.onAction(action);
    else if (action === "menu") resume();
    // Who has paused by this button goes on by it, also where controllers have no say in menus. Where they have, the navigation takes it.
    else if (action === "back" && !pageFocus.padNavigationActive) runBackHandlers();
    else return false;
    return true;
  });

  const onKey = useEffectEvent(({ key, repeat }: KeyboardEvent): boolean => {
    if (key !== "Escape" || controls.state() !== "riding") return false;
    // A key held down doesn't pause again what it has just resumed.
    if (!repeat) pause();
    return true;
  });
  useEffect(() => takeKeys((event) => onKey(event)), []);

  const onHidden = useEffectEvent(() => {
    if (hubPage.isHidden() && controls.state() === "riding") pause();
  });
  useEffect(() => (pausesHidden ? hubPage.onVisibility(() => onHidden()) : undefined), [pausesHidden]);
}
