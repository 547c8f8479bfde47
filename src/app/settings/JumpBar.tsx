import { useEffect, useLayoutEffect, useRef, useState, type KeyboardEvent } from "react";
import { translate } from "../../i18n/translate";
import { pageFocus } from "../../ui/navigation/focus";
import { readScreen } from "../../ui/navigation/screen";
import { scrollBarTo } from "../../ui/navigation/scrolling";
import { sectionElement, settingsSections, type SettingsSectionId } from "./sections";

/** A bar of buttons that scroll to the sections of the page. The button of the section being read is marked. */
export function JumpBar({ active }: { active: SettingsSectionId }) {
  const bar = useRef<HTMLElement>(null);
  const more = useMoreToScroll(bar);
  const pressed = useRef<SettingsSectionId>(undefined);
  // A layout effect moves the focus together with the mark. A key pressed in between would otherwise go on from the
  // wrong button.
  useLayoutEffect(() => {
    const led = pressed.current;
    // On its way to the section whose button was pressed, the page passes others.
    const isPassing = led !== undefined && led !== active && pageFocus.scroll.restPx !== 0;
    if (!isPassing) pressed.current = undefined;
    // The focus only follows when the rider scrolls. After a press it is on that button already, or wherever the next
    // key has moved it.
    if (bar.current) bringActiveButton(bar.current, !isPassing && led !== active);
  }, [active]);
  const entrance = useRef<SettingsSectionId>(undefined);
  const jumpTo = (id: SettingsSectionId) => {
    pressed.current = entrance.current = id;
    const section = sectionElement(id);
    if (section) pageFocus.scroll.toSection(section);
  };
  /**
   * After a press, Tab leads straight into the chosen section, not through the rest of the bar and the sections before
   * it.
   */
  const enter = (event: KeyboardEvent, id: SettingsSectionId) => {
    if (event.key !== "Tab" || event.shiftKey || entrance.current !== id) return;
    const section = sectionElement(id);
    const first = readScreen().scope.find(({ element }) => section?.contains(element));
    if (!first) return;
    event.preventDefault();
    pageFocus.focusElement(first.element, "key");
  };
  return (
    <nav
      ref={bar}
      className={`jump-bar${more.left ? " more-left" : ""}${more.right ? " more-right" : ""}`}
      aria-label={translate("Bereiche")}
      data-nav-sticky=""
    >
      {settingsSections.map(({ id, title }) => (
        <button
          key={id}
          type="button"
          aria-current={id === active || undefined}
          data-autofocus={id === "konto" ? "" : undefined}
          onClick={() => jumpTo(id)}
          onKeyDown={(event) => enter(event, id)}
          onBlur={() => {
            entrance.current = undefined;
          }}
        >
          {translate(title)}
        </button>
      ))}
    </nav>
  );
}

/** Whether buttons lie beyond the bar's ends, which fade out then. */
function useMoreToScroll(bar: React.RefObject<HTMLElement | null>): { left: boolean; right: boolean } {
  const [left, setLeft] = useState(false);
  const [right, setRight] = useState(false);
  useEffect(() => {
    const element = bar.current;
    if (!element) return undefined;
    const measure = () => {
      setLeft(element.scrollLeft > 2);
      setRight(element.scrollWidth - element.clientWidth - element.scrollLeft > 2);
    };
    const listening = new AbortController();
    element.addEventListener("scroll", measure, { passive: true, signal: listening.signal });
    addEventListener("resize", measure, { signal: listening.signal });
    measure();
    return () => listening.abort();
  }, [bar]);
  return { left, right };
}

/**
 * Scrolls the bar to the button of the section being read. With `withFocus`, a focus within the bar moves there as
 * well.
 */
function bringActiveButton(bar: HTMLElement, withFocus: boolean): void {
  const button = bar.querySelector<HTMLElement>("[aria-current]");
  if (!button) return;
  scrollBarTo(bar, button);
  const focused = document.activeElement;
  if (!withFocus || !focused || focused === button || !bar.contains(focused)) return;
  if (focused.hasAttribute("data-nav-focus")) pageFocus.focusWithLastMode(button);
  else button.focus({ preventScroll: true });
}
