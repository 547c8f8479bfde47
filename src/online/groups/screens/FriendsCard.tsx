import { translate, translateFormat } from "../../../i18n/translate";
import { removeFriend } from "../client/groupStore";
import { useGroupStore } from "./groupHooks";

export const LetterBadge = ({ name }: { name: string }) => (
  <span className="gr-badge" aria-hidden="true">
    {Array.from(name)[0].toUpperCase()}
  </span>
);

export function FriendsCard({ onAdd }: { onAdd: () => void }) {
  const { friends } = useGroupStore();
  return (
    <section className="card" aria-labelledby="gr-friends">
      <div className="row">
        <h3 id="gr-friends">{translate("Freunde")}</h3>
        <button type="button" className="btn" onClick={onAdd}>
          {translate("Hinzufügen")}
        </button>
      </div>
      {friends.length === 0 ? (
        <p>{translate("Noch keine Freunde. Tausche Freundescodes aus, dann siehst du ihre Fahrten.")}</p>
      ) : (
        <ul className="gr-lines">
          {friends.map(({ code, name }) => (
            <li key={code}>
              <LetterBadge name={name} />
              <span className="gr-name">{name}</span>
              <span className="note">{code}</span>
              <button
                type="button"
                className="btn ghost"
                aria-label={translateFormat("{name} entfernen", { name })}
                onClick={() => removeFriend(code)}
              >
                {translate("Entfernen")}
              </button>
            </li>
          ))}
        </ul>
      )}
    </section>
  );
}
