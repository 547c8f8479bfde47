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
   * Who gets keys and buttons: the ride while "riding", which includes a countdown, and otherwise the menu or card over
   * it. Asked at each press, since a press may come before the screen has been drawn anew.
   */
  state: () => RideState;
  pause: () => void;
  resume: () => void;
  /**
   * Leaves the screen when the rider goes back before the start or after the end. Without it, the screen behind handles
   * that.
   */
  leave?: () => void;
  /**
   * Handles every other press, except during a pause. Returns whether the press is used up. That must be false for gear
   * buttons, or nobody could shift.
   */
  onAction: (action: ControllerAction) => boolean;
  /** Whether a hidden page pauses the ride. Training rides go on. */
  pausesHidden?: boolean;
}

/**
 * Handles what is the same in every ride: menu button, back and Escape pause and resume it, and while riding no press
 * moves through menus.
 */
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

  // Done before the next press can come, since that belongs to the card that was just drawn.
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
    // The back button also ends the pause where controllers don't move through menus. Where they do, the navigation
    // handles it.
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
