import { translate, type TextKey } from "../../../i18n/translate";

export type GoToRides = (screen: "groups" | "events") => void;

const kinds = [
  { id: "groups", name: "Gruppenfahrten", about: "Mit Freunden, wann ihr wollt" },
  { id: "events", name: "Ausfahrten", about: "Mit allen, zu festen Zeiten" },
] as const satisfies readonly { id: string; name: TextKey; about: TextKey }[];

/** The two ways to ride with others, side by side: by their names alone, nobody can tell them apart. */
export function RideKinds({ shown, go }: { shown: "groups" | "events"; go: GoToRides }) {
  return (
    <nav className="gr-ways" aria-label={translate("Gemeinsam fahren")}>
      {kinds.map(({ id, name, about }) => (
        <button
          key={id}
          type="button"
          aria-current={id === shown ? "page" : undefined}
          onClick={() => {
            if (id !== shown) go(id);
          }}
        >
          <b>{translate(name)}</b>
          <span>{translate(about)}</span>
        </button>
      ))}
    </nav>
  );
}
