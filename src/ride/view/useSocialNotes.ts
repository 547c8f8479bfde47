import { useEffect, useState } from "react";
import { Disposer } from "../../core/disposer";
import type { SocialNote } from "../online/greetingRules";
import type { RideSession } from "../session/rideSession";

export interface ShownNote {
  id: number;
  note: SocialNote;
}

const feedMs = 4500;
const bubbleMs = 3800;
const mostLines = 4;
const mostBubbles = 6;
const buzzMs = 80;

/** What was said and greeted just now: as lines, and above the heads of those who said it. */
export function useSocialNotes(session: RideSession | null): {
  feed: readonly ShownNote[];
  bubbles: readonly ShownNote[];
} {
  const [feed, setFeed] = useState<readonly ShownNote[]>([]);
  const [bubbles, setBubbles] = useState<readonly ShownNote[]>([]);

  useEffect(() => {
    if (!session) return undefined;
    const owned = new Disposer();
    const later = (run: () => void, ms: number) => {
      const timer = setTimeout(run, ms);
      owned.defer(() => clearTimeout(timer));
    };
    let lastId = 0;
    owned.defer(
      session.onNote.on((note) => {
        const shown = { id: ++lastId, note };
        const isOther = ({ id }: ShownNote) => id !== shown.id;
        setFeed((lines) => [...lines, shown].slice(-mostLines));
        later(() => setFeed((lines) => lines.filter(isOther)), feedMs);
        if (note.peer !== null) {
          setBubbles((all) => [...all.filter((bubble) => bubble.note.peer !== note.peer), shown].slice(-mostBubbles));
          later(() => setBubbles((all) => all.filter(isOther)), bubbleMs);
        }
        if (note.dir === "in") session.vibrate(buzzMs);
      }),
    );
    return () => {
      owned.dispose();
      setFeed([]);
      setBubbles([]);
    };
  }, [session]);
  return { feed, bubbles };
}
