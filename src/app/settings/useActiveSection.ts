import { useEffect, useState, type RefObject } from "react";
import { sectionElement, settingsSections, type SettingsSectionId } from "./sections";

/** The section being read, just below the header. */
export function useActiveSection(header: RefObject<HTMLElement | null>): SettingsSectionId {
  const [active, setActive] = useState<SettingsSectionId>("konto");
  useEffect(() => {
    const follow = () => setActive(sectionAt((header.current?.getBoundingClientRect().bottom ?? 0) + 24));
    let frame = 0;
    const followSoon = () => { frame ||= requestAnimationFrame(() => { frame = 0; follow(); }); };
    const listening = new AbortController();
    addEventListener("scroll", followSoon, { passive: true, signal: listening.signal });
    addEventListener("resize", followSoon, { signal: listening.signal });
    follow();
    return () => {
      listening.abort();
      cancelAnimationFrame(frame);
    };
  }, [header]);
  return active;
}

/** At the end of the page the last one is being read, although it may be too short to reach the line. */
function sectionAt(lineY: number): SettingsSectionId {
  const { scrollTop, clientHeight, scrollHeight } = document.documentElement;
  if (scrollTop + clientHeight >= scrollHeight - 4) return "info";
  const passed = settingsSections.findLast(({ id }) => (sectionElement(id)?.getBoundingClientRect().top ?? Infinity) <= lineY);
  return passed?.id ?? "konto";
}
