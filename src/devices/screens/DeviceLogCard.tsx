import { useEffect, useState } from "react";
import { deviceLogChanged, deviceLogEntries } from "../../core/deviceLog";
import { translate } from "../../i18n/translate";
import { logLine, logText } from "./logText";

const shownEntries = 150;
/** Time in which new entries are gathered, so that a burst costs one refresh. */
const gatherMs = 200;
const thanksMs = 2000;
const lastEntries = () => deviceLogEntries().slice(-shownEntries);

/** The latest entries of the device log, for whoever looks for a fault. */
export function DeviceLogCard() {
  const [isFrozen, setFrozen] = useState(false);
  const entries = useLastEntries(isFrozen);
  const [isCopied, copy] = useCopy();
  return (
    <details className="card device-log">
      <summary>{translate("Protokoll")}</summary>
      <p className="note">{translate("Hilft bei der Fehlersuche. Mit Kopieren kannst du es weitergeben.")}</p>
      <div className="actions">
        <button type="button" className="btn" onClick={() => setFrozen(!isFrozen)}>
          {translate(isFrozen ? "Weiter" : "Anhalten")}
        </button>
        <button type="button" className="btn" onClick={() => copy(logText(deviceLogEntries()))}>
          {translate(isCopied ? "Kopiert" : "Kopieren")}
        </button>
      </div>
      <div className="device-log-lines" data-nav-skip>
        {entries.length === 0 ? (
          <p>{translate("Noch keine Einträge.")}</p>
        ) : (
          <ol>
            {entries.map((entry, i) => (
              <li key={i} className={entry.dir}>
                {logLine(entry)}
              </li>
            ))}
          </ol>
        )}
      </div>
    </details>
  );
}

function useLastEntries(isFrozen: boolean) {
  const [entries, setEntries] = useState(lastEntries);
  useEffect(() => {
    if (isFrozen) return undefined;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const refresh = () => {
      timer ??= setTimeout(() => {
        timer = undefined;
        setEntries(lastEntries());
      }, gatherMs);
    };
    const stop = deviceLogChanged.on(refresh);
    // Shows what came while the view was frozen.
    refresh();
    return () => {
      stop();
      clearTimeout(timer);
    };
  }, [isFrozen]);
  return entries;
}

/** Whether something was copied just now, and the function that copies. A failed copy changes nothing. */
function useCopy(): [boolean, (text: string) => void] {
  const [copiedAt, setCopiedAt] = useState(0);
  useEffect(() => {
    const timer = setTimeout(() => setCopiedAt(0), thanksMs);
    return () => clearTimeout(timer);
  }, [copiedAt]);
  const copy = async (text: string) => {
    try {
      await navigator.clipboard.writeText(text);
      setCopiedAt(performance.now());
    } catch {
      // The browser may forbid it. The lines can still be selected by hand.
    }
  };
  return [copiedAt > 0, (text) => void copy(text)];
}
