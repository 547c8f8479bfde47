import type { PropsWithChildren } from "react";
import { formatNumber } from "../../i18n/format";
import { translate } from "../../i18n/translate";
import type { AccountCounts } from "../client/adminStats";
import type { HealthGrade } from "../client/serverHealth";
import { healthLevelText, percentText } from "./adminTexts";

export const AdminTile = ({ id, title, children }: PropsWithChildren<{ id: string; title: string }>) => (
  <section className="admin-tile" aria-labelledby={id}>
    <h3 id={id}>{title}</h3>
    {children}
  </section>
);

export const AdminBigNumber = ({ value, label }: { value: number; label: string }) => (
  <p className="admin-number">
    <b>{formatNumber(value)}</b> {label}
  </p>
);

export const AdminRows = ({ rows }: { rows: readonly (readonly [label: string, value: number | string])[] }) => (
  <dl className="admin-rows">
    {rows.map(([label, value]) => (
      <div key={label}>
        <dt>{label}</dt>
        <dd>{typeof value === "number" ? formatNumber(value) : value}</dd>
      </div>
    ))}
  </dl>
);

export function UserCountsTable({ counts }: { counts: Pick<AccountCounts, "new" | "active"> }) {
  const rows = [
    [translate("Neu"), counts.new],
    [translate("Aktiv"), counts.active],
  ] as const;
  return (
    <table className="admin-counts">
      <thead>
        <tr>
          <td />
          <th scope="col">{translate("24 Std.")}</th>
          <th scope="col">{translate("7 Tage")}</th>
          <th scope="col">{translate("30 Tage")}</th>
        </tr>
      </thead>
      <tbody>
        {rows.map(([label, { d1, d7, d30 }]) => (
          <tr key={label}>
            <th scope="row">{label}</th>
            <td>{formatNumber(d1)}</td>
            <td>{formatNumber(d7)}</td>
            <td>{formatNumber(d30)}</td>
          </tr>
        ))}
      </tbody>
    </table>
  );
}

export const HealthMeter = ({
  label,
  grade: { value, level },
  detail,
}: {
  label: string;
  grade: HealthGrade;
  detail: string;
}) => (
  <div className={`health-meter ${level}`}>
    <p className={`pill ${level}`}>
      <span className="dot" />
      {label} <b>{percentText(value)}</b> {translate(healthLevelText[level])}
    </p>
    <div className="health-bar">
      <div style={{ width: `${Math.min(100, Math.round(value * 100))}%` }} />
    </div>
    <p className="note">{detail}</p>
  </div>
);
