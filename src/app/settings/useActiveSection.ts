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

/** At the end of the page the last one is being read, although it may be too short to get that far up. */
function sectionNow(): SettingsSectionId {
  const { scrollTop, clientHeight, scrollHeight } = document.documentElement;
  if (scrollTop + clientHeight >= scrollHeight - 4) return "info";
  return settingsSections.findLast(({ id }) => hasArrived(sectionElement(id)))?.id ?? "konto";
}

/** Whether it stands where a press in the bar leads it to, or further up. Browsers stop at whole pixels of the screen. */
const hasArrived = (section: HTMLElement | null) =>
  section !== null &&
  section.getBoundingClientRect().top <= Number.parseFloat(getComputedStyle(section).scrollMarginTop) + 2;
