import { useEffect, useLayoutEffect, useRef, useState, type KeyboardEvent } from "react";
import { translate } from "../../i18n/translate";
import { pageFocus } from "../../ui/navigation/focus";
import { readScreen } from "../../ui/navigation/screen";
import { scrollBarTo } from "../../ui/navigation/scrolling";
import { sectionElement, settingsSections, type SettingsSectionId } from "./sections";

/** Leads to each section, and shows which one is being read. */
export function JumpBar({ active }: { active: SettingsSectionId }) {
  const bar = useRef<HTMLElement>(null);
  const more = useMoreToScroll(bar);
  const pressed = useRef<SettingsSectionId>(undefined);
  // In the same moment as the mark, or a key pressed in between would go on from the wrong button.
  useLayoutEffect(() => {
    const led = pressed.current;
    // The page passes other sections on its way to the one that was pressed.
    const isPassing = led !== undefined && led !== active && pageFocus.scroll.restPx !== 0;
    if (!isPassing) pressed.current = undefined;
    // Once it has arrived, the focus is where the press was, or where the next key has already moved it.
    if (bar.current) bringActiveButton(bar.current, !isPassing && led !== active);
  }, [active]);
  const entrance = useRef<SettingsSectionId>(undefined);
  const jumpTo = (id: SettingsSectionId) => {
    pressed.current = entrance.current = id;
    const section = sectionElement(id);
    if (section) pageFocus.scroll.toSection(section);
  };
  /** Who has pressed a button wants into its section, not through the rest of the bar and all that lies before. */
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

/** The button of the section being read comes into sight, and may take the focus along if it is in the bar. */
function bringActiveButton(bar: HTMLElement, withFocus: boolean): void {
  const button = bar.querySelector<HTMLElement>("[aria-current]");
  if (!button) return;
  scrollBarTo(bar, button);
  const focused = document.activeElement;
  if (!withFocus || !focused || focused === button || !bar.contains(focused)) return;
  if (focused.hasAttribute("data-nav-focus")) pageFocus.focusWithLastMode(button);
  else button.focus({ preventScroll: true });
}
