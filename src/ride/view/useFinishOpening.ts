import { useEffect, useState } from "react";

/** Milliseconds after the line until the card may open: by then, most rockets have burst. */
const earliestMs = 5000;
const latestMs = 6000;

/**
 * Whether the finish card is open. After a celebrated finish it waits until the celebration is through, but not for
 * long.
 */
export function useFinishOpening(isCelebrated: boolean, isBusy: boolean): [isOpen: boolean, open: () => void] {
  const [isOpen, setOpen] = useState(false);
  const [isDue, setDue] = useState(false);
  useEffect(() => {
    if (!isCelebrated) return undefined;
    const timers = [setTimeout(() => setDue(true), earliestMs), setTimeout(() => setOpen(true), latestMs)];
    return () => {
      timers.forEach(clearTimeout);
      setDue(false);
      setOpen(false);
    };
  }, [isCelebrated]);
  if (isDue && !isBusy && !isOpen) setOpen(true);
  return [isOpen || !isCelebrated, () => setOpen(true)];
}
