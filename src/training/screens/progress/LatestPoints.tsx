import { formatNumber } from "../../../i18n/format";
import { translate } from "../../../i18n/translate";
import { Section } from "../../../ui/Section";
import { formatShortDate } from "../../analysis/rideTexts";
import type { LedgerEntry } from "../../progress/progressRecord";

export function LatestPoints({ ledger }: { ledger: Readonly<Record<string, LedgerEntry>> }) {
  const latest = Object.values(ledger)
    .toSorted((a, b) => b.at - a.at)
    .slice(0, 6);
  return (
    <Section id="latest-points" title={translate("Letzte Punkte")}>
      {latest.length === 0 ? (
        <p>{translate("Nach jeder Fahrt stehen hier deine Punkte.")}</p>
      ) : (
        <ul className="card latest-points">
          {latest.map(({ id, at, title, pts }) => (
            <li key={id}>
              <span>{title || translate("Fahrt")}</span>
              <small>{formatShortDate(at)}</small>
              <b>+{formatNumber(pts)}</b>
            </li>
          ))}
        </ul>
      )}
    </Section>
  );
}
