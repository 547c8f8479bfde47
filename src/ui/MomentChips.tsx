import { useEffect, useState } from "react";
import type { FxLevel } from "../core/feedback/fxLevel";
import type { RideMoment } from "../core/feedback/rideMoment";
import "./momentChips.css";

const shownMs = 2200;

/** Shows each moment once, for a little while. */
export function MomentChips({ moment, level }: { moment: RideMoment | null; level: FxLevel }) {
  const [overId, setOverId] = useState(-Infinity);
  const id = moment?.id;
  useEffect(() => {
    if (id === undefined) return undefined;
    const timer = setTimeout(() => setOverId(id), shownMs);
    return () => clearTimeout(timer);
  }, [id]);
  return (
    <div className="moment-chips" role="status">
      {moment && moment.id > overId && level !== "off" && (
        <div key={moment.id} className="moment-chip"><b>{moment.title}</b><span>{moment.sub}</span></div>
      )}
    </div>
  );
}
