import { useState } from "react";
import { programUrl } from "../../core/platform";
import { translate } from "../../i18n/translate";

/** What others have made, and what they ask for it. It opens in its place: the apps have no second window for a page of text. */
export function Licences() {
  const [text, setText] = useState("");
  const load = async () => {
    const answer = await fetch(programUrl("licences.txt")).catch(() => undefined);
    setText(answer?.ok ? await answer.text() : translate("Keine Verbindung. Bitte prüfe dein Internet."));
  };
  return (
    <details
      onToggle={(event) => {
        if (event.currentTarget.open) void load();
      }}
    >
      <summary>{translate("Lizenztexte")}</summary>
      <div className="licences">
        {/* Lines end where a wide page would; what belongs together stands between empty ones. */}
        {text
          .split(/\n\s*\n/)
          .map((part, i) =>
            part.startsWith("#") ? <h3 key={i}>{part.replace(/^#+ /, "")}</h3> : <p key={i}>{part}</p>,
          )}
      </div>
    </details>
  );
}
