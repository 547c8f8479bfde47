import { useEffect } from "react";

/** Names the page after its screen: in the tab, in lists of pages, and read aloud. */
export function usePageTitle(title: string): void {
  useEffect(() => {
    document.title = `${title} · Tarnwell`;
    return () => {
      document.title = "Tarnwell";
    };
  }, [title]);
}
