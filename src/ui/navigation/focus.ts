import { Emitter } from "../../core/emitter";
import { FieldEditor } from "./fieldEditor";
import { isSteppable, isTextField, type NavPopup } from "./fields";
import { hintModeOf, type HintMode } from "./hintMode";
import { clearMarks, markFocus, restoreSoftKeyboards, suppressSoftKeyboard } from "./marks";
import { FocusMemory } from "./memory";
import { readScreen, type Screen } from "./screen";
import { padCovers, PageScroll } from "./scrolling";

/** `pad`: by controller buttons, `key`: by keyboard. */
export type NavMode = "pad" | "key";

interface NavState {
  /** Screens switch it off while they take keys and controllers for themselves. */
  enabled: boolean;
  /** The rider's setting: without it, only the keyboard navigates. */
  menu: boolean;
  /** Whether the rider is using keys or buttons. Only then do hints tell what these do. */
  inputInUse: boolean;
  popup: NavPopup | undefined;
  hintMode: HintMode;
}

/** Moves the page's focus, on which keys and the controllers' buttons act. */
export class PageFocus {
  /** Tells of each new `state`. */
  readonly onChange = new Emitter();
  readonly editor = new FieldEditor();
  readonly memory = new FocusMemory();
  readonly scroll = new PageScroll();
  state: Readonly<NavState> = { enabled: true, menu: true, inputInUse: false, popup: undefined, hintMode: "move" };
  isVisible = false;
  #lastMode: NavMode = "pad";
  /**
   * The screen that `focusElement` has read, while it moves the focus. The event that follows from this needn't read it
   * again.
   */
  #moving: Screen | undefined;

  get padNavigationActive(): boolean {
    return this.state.enabled && this.state.menu;
  }

  /**
   * Screens that take the controller for themselves switch navigation off, and on again when they are paused or left.
   */
  setNavigationEnabled(on: boolean): void {
    if (!this.#set("enabled", on)) return;
    if (!on) {
      this.editor.end();
      this.closeNavPopup();
      clearMarks();
    }
    this.updateHintMode();
  }

  setMenuNavigation(on: boolean): void {
    if (!this.#set("menu", on)) return;
    if (!on) clearMarks();
    this.updateHintMode();
  }

  setNavInputInUse(on: boolean): void {
    this.#set("inputInUse", on);
  }

  openNavPopup(popup: NavPopup): void {
    if (this.#set("popup", popup)) this.updateHintMode();
  }
  closeNavPopup(): void {
    if (this.#set("popup", undefined)) this.updateHintMode();
  }

  /** Shows the focus: from now on, the rider uses keys or buttons. */
  show(mode: NavMode): void {
    this.isVisible = true;
    this.#lastMode = mode;
  }

  /** Hides the focus: from now on, the rider points at things. */
  hide(): void {
    this.isVisible = false;
    clearMarks();
    restoreSoftKeyboards();
    this.endEdit();
  }

  endEdit(how?: { revert: boolean }): void {
    this.editor.end(how);
    this.updateHintMode();
  }

  focusElement(element: HTMLElement, mode: NavMode, screen: Screen = readScreen()): void {
    this.show(mode);
    if (!this.editor.edits(element)) this.editor.end();
    markFocus(element);
    const isNumber = isSteppable(element) && element.type === "number";
    if (mode === "pad" && (isTextField(element) || isNumber)) suppressSoftKeyboard(element);
    this.#moving = screen;
    try {
      element.focus({ preventScroll: true });
    } finally {
      this.#moving = undefined;
    }
    if (mode === "key" && isNumber) element.select();
    padCovers(element);
    this.scroll.intoView(element);
    this.#remember(element, { ...screen, focused: screen.scope.find((place) => place.element === element) });
  }

  focusWithLastMode(element: HTMLElement): void {
    this.focusElement(element, this.#lastMode);
  }

  /** Called when an element has got the focus, whatever moved it there. */
  arrived(element: HTMLElement): void {
    if (!this.editor.edits(element)) this.editor.end();
    if (this.isVisible) markFocus(element);
    // `focusElement` goes on to remember the element itself.
    if (!this.#moving) this.#remember(element, readScreen());
  }

  #remember(element: HTMLElement, screen: Screen): void {
    this.memory.remember(element, screen);
    this.updateHintMode(screen);
  }

  updateHintMode({ focused }: Screen = readScreen()): void {
    const { popup } = this.state;
    const element = focused?.element;
    this.#set(
      "hintMode",
      popup ? (popup.kind === "keyboard" ? "keyboard" : "list") : hintModeOf(element, this.editor.edits(element)),
    );
  }

  /** Returns whether this was a change. */
  #set<Name extends keyof NavState>(name: Name, value: NavState[Name]): boolean {
    if (this.state[name] === value) return false;
    this.state = { ...this.state, [name]: value };
    this.onChange.emit();
    return true;
  }
}

/** The focus of the running program; tests create others. */
export const pageFocus = new PageFocus();
