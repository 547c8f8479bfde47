import { translate, translateFormat } from "../../i18n/translate";
import { creditSourceLabel, type CreditEntry } from "./credits";
import { Licences } from "./Licences";
import { SettingsCardHead } from "./rows";

export const CreditsCard = ({ entries }: { entries: readonly CreditEntry[] }) => (
  <div className="card credits">
    <SettingsCardHead
      title={translate("Mitwirkende")}
      sub={
        entries.length > 0
          ? translate(
              "Diese Modelle stammen von anderen Künstlern und stehen unter einer Creative-Commons-Lizenz mit Namensnennung.",
            )
          : undefined
      }
    />
    {entries.length > 0 && (
      <ul>
        {entries.map(({ title, author, license, licenseUrl, source, modified }) => (
          <li key={source}>
            {translateFormat("{title} von {author}", { title, author })}, <Away to={licenseUrl}>{license}</Away>,{" "}
            <Away to={source}>{creditSourceLabel(source)}</Away>
            {modified && `, ${translate("verändert")}`}
          </li>
        ))}
      </ul>
    )}
    <p className="note">
      {translate("Tarnwell baut auf Software und einer Schrift auf, die andere frei zur Verfügung stellen.")}
    </p>
    <Licences />
  </div>
);

const Away = ({ to, children }: { to: string; children: string }) => (
  <a href={to} target="_blank" rel="noopener noreferrer">
    {children}
  </a>
);
