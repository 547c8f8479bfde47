import { useState } from "react";
import { programUrl } from "../../core/platform";
import { translate } from "../../i18n/translate";

/**
 * Licence texts of everything in the program that others have made. They open in their place, since the apps have no
 * second window for a page of text.
 */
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
        {/* The file breaks its lines at a fixed width. Paragraphs are what stands between empty lines. */}
        {text
          .split(/\n\s*\n/)
          .map((part, i) =>
            part.startsWith("#") ? <h3 key={i}>{part.replace(/^#+ /, "")}</h3> : <p key={i}>{part}</p>,
          )}
      </div>
    </details>
  );
}
