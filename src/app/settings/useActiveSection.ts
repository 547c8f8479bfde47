import { useEffect, useState } from "react";
import { sectionElement, settingsSections, type SettingsSectionId } from "./sections";

/** The section being read, just below the header. */
export function useActiveSection(): SettingsSectionId {
  const [active, setActive] = useState<SettingsSectionId>("konto");
  useEffect(() => {
    const follow = () => setActive(sectionNow());
    let frame = 0;
    const followSoon = () => {
      frame ||= requestAnimationFrame(() => {
        frame = 0;
        follow();
      });
    };
    const listening = new AbortController();
    addEventListener("scroll", followSoon, { passive: true, signal: listening.signal });
    addEventListener("resize", followSoon, { signal: listening.signal });
    follow();
    return () => {
      listening.abort();
      cancelAnimationFrame(frame);
    };
  }, []);
  return active;
}

/**
 * Finds the section being read. At the end of the page it is the last one, which may be too short to reach the header.
 */
function sectionNow(): SettingsSectionId {
  const { scrollTop, clientHeight, scrollHeight } = document.documentElement;
  if (scrollTop + clientHeight >= scrollHeight - 4) return "info";
  return settingsSections.findLast(({ id }) => hasArrived(sectionElement(id)))?.id ?? "konto";
}

/**
 * Whether the section has come as far up as a press in the bar brings it, or further. The 2 px allow for browsers that
 * stop at whole pixels.
 */
const hasArrived = (section: HTMLElement | null) =>
  section !== null &&
  section.getBoundingClientRect().top <= Number.parseFloat(getComputedStyle(section).scrollMarginTop) + 2;
