import { useEffect, useState } from "react";
import type { FxLevel } from "../core/fxLevel";
import "./momentChips.css";

/** Something to celebrate. Ids rise. */
export interface Moment { id: number; title: string; sub: string }

const shownMs = 2200;

/** Shows each moment once, for a little while. */
export function MomentChips({ moment, level }: { moment: Moment | null; level: FxLevel }) {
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
