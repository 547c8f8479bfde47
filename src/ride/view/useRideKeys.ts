import { useEffect } from "react";
import { isTextEntry } from "../../core/textEntry";
import { trainerHub } from "../../core/trainerHub";
import { steersAController } from "../../ui/navigation/simulatedKeys";
import type { RideSession } from "../session/rideSession";

const steering: Readonly<Partial<Record<string, -1 | 1>>> = { ArrowLeft: -1, ArrowRight: 1 };

/** The keyboard during a ride. What a simulated controller hears as its own button is left to it, or one press would count twice. */
export function useRideKeys(session: RideSession | null): void {
  useEffect(() => {
    if (!session) return undefined;
    const listening = new AbortController();
    const { signal } = listening;
    const steer = (code: string, down: boolean) => {
      const dir = steering[code];
      if (dir) session.steerKey(`key:${code}`, dir, down);
    };
    addEventListener("keydown", (event) => {
      if (steersAController(event, trainerHub)) return;
      if (event.repeat) return;
      if (event.key === "Escape") return session.phase === "paused" ? session.resume() : session.pause();
      steer(event.code, true);
      if (isTextEntry(event.target)) return;
      if (event.code === "ArrowUp" && session.forkPick(0)) event.preventDefault();
      if (!event.ctrlKey && !event.altKey && !event.metaKey) pressKey(session, event.code);
    }, { signal });
    addEventListener("keyup", (event) => { if (!steersAController(event, trainerHub)) steer(event.code, false); }, { signal });
    addEventListener("blur", () => { for (const code in steering) steer(code, false); }, { signal });
    return () => listening.abort();
  }, [session]);
}

function pressKey(session: RideSession, code: string): void {
  switch (code) {
    case "KeyV": return session.action("view");
    case "Comma": return session.shiftGear(-1);
    case "Period": return session.shiftGear(1);
    case "KeyB": return session.action("special");
  }
}
