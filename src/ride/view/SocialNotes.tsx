import { useEffect, useRef } from "react";
import { translate, translateFormat } from "../../i18n/translate";
import { chatPhrase } from "../../online/groups/rideTexts";
import type { SocialNote } from "../online/greetingRules";
import type { RideSession } from "../session/rideSession";
import { useSocialNotes, type ShownNote } from "./useSocialNotes";

export const GreetIcon = ({ kind }: { kind: number | undefined }) => (
  <svg className="rx-greet" viewBox="0 0 24 24" aria-hidden="true">
    <path
      d={
        kind === 1
          ? "M12 20C5 15 3 12 3 8.6 3 6 5 4 7.4 4c1.9 0 3.6 1 4.6 2.8C13 5 14.7 4 16.6 4 19 4 21 6 21 8.6 21 12 19 15 12 20z"
          : "M7 21V10l4.5-7c1.6 0 2.5 1.2 2.2 2.7L13 9h6c1.3 0 2.2 1.2 1.9 2.4l-1.7 7.1A2 2 0 0117.3 20H7M7 21H3V10h4"
      }
    />
  </svg>
);

export function socialNoteText({ dir, say, name, count }: SocialNote): string {
  if (say !== undefined) return chatPhrase(say);
  if (dir === "in") return translateFormat("{name} grüßt dich", { name });
  return name ? translateFormat("Gruß an {name}", { name }) : translateFormat("Gruß an {n} Fahrer", { n: count });
}

export function SocialNotes({ session }: { session: RideSession }) {
  const { feed, bubbles } = useSocialNotes(session);
  return (
    <>
      <SocialBubbles session={session} bubbles={bubbles} />
      <ul className="rx-feed night" role="log" aria-label={translate("Grüße und Sprüche")}>
        {feed.map(({ id, note }) => (
          <li key={id}>
            {note.peer?.startsWith("net:") && <i className="dot ok" />}
            {note.say === undefined ? (
              <GreetIcon kind={note.greet} />
            ) : (
              <b>{note.dir === "in" ? note.name : translate("Du")}</b>
            )}
            <span>{socialNoteText(note)}</span>
          </li>
        ))}
      </ul>
    </>
  );
}

const percent = (share: number) => `${(100 * share).toFixed(2)}%`;

/** Speech bubbles, each of which follows its rider through the picture. */
function SocialBubbles({ session, bubbles }: { session: RideSession; bubbles: readonly ShownNote[] }) {
  const layer = useRef<HTMLDivElement>(null);
  const hasBubbles = bubbles.length > 0;
  useEffect(() => {
    if (!hasBubbles) return undefined;
    let frame = 0;
    const place = () => {
      for (const bubble of layer.current?.children ?? []) {
        if (!(bubble instanceof HTMLElement)) continue;
        const at = session.screenOf(bubble.dataset.rider ?? "");
        bubble.hidden = at === null;
        if (at) Object.assign(bubble.style, { left: percent(at.x), top: percent(at.y) });
      }
      frame = requestAnimationFrame(place);
    };
    place();
    return () => cancelAnimationFrame(frame);
  }, [session, hasBubbles]);
  return (
    <div ref={layer} className="rx-bubbles" aria-hidden="true">
      {bubbles.map(({ id, note }) => (
        <span key={id} data-rider={note.peer} className={note.peer === "self" ? "own" : undefined} hidden>
          {note.say === undefined ? <GreetIcon kind={note.greet} /> : chatPhrase(note.say)}
        </span>
      ))}
    </div>
  );
}
