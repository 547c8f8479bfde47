import { useEffect, useState } from "react";
import { appointmentNow, appointmentText, askForFriendsRides } from "../../online/groups/appointments";
import { ArrowIcon } from "./icons";

const everyMs = 15_000;

/** The next ride with others, while there is one. Without `code` it is an event. */
export function AppointmentBanner({ onOpen }: { onOpen: (code?: string) => void }) {
  const [nowMs, setNow] = useState(() => Date.now());
  useEffect(() => {
    const look = () => void askForFriendsRides().then(() => setNow(Date.now()));
    look();
    const timer = setInterval(look, everyMs);
    return () => clearInterval(timer);
  }, []);
  const next = appointmentNow(nowMs);
  if (!next) return null;
  return (
    <button type="button" className="banner ok connect-banner" onClick={() => onOpen(next.code)}>
      <svg viewBox="0 0 24 24" width="20" height="20" aria-hidden="true"><circle cx="12" cy="12" r="9" /><path d="M12 7v5l3.5 2" /></svg>
      <span className="connect-text"><b>{appointmentText(next, nowMs)}</b><span>{next.why}</span></span>
      <span className="feature-action"><ArrowIcon /></span>
    </button>
  );
}
