import { Emitter } from "../../core/emitter";

/** `enabled`: screens switch it off while they take the controller for themselves. `menu`: the rider's setting for controllers. */
const switches = { enabled: true, menu: true, inputInUse: false };
const onChange = new Emitter();

export const onNavStateChange = (listener: () => void) => onChange.on(listener);

/** Returns whether this was a change. */
export function setSwitch(name: keyof typeof switches, on: boolean): boolean {
  if (switches[name] === on) return false;
  switches[name] = on;
  onChange.emit();
  return true;
}

export const navigationEnabled = (): boolean => switches.enabled;
export const padNavigationActive = (): boolean => switches.enabled && switches.menu;
export const navInputInUse = (): boolean => switches.inputInUse;

/** Hints show only while the rider uses keys or buttons. */
export function setNavInputInUse(on: boolean): void {
  setSwitch("inputInUse", on);
}
