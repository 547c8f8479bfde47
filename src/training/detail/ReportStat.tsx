interface Props {
  label: string;
  value: string;
  abbreviation?: string;
  hint?: string;
}

/** One row of a list of figures, with an abbreviation and an explanation if needed. */
export function ReportStat({ label, value, abbreviation, hint }: Props) {
  return (
    <div className="report-stat">
      <dt>
        {label}
        {abbreviation && <abbr>{abbreviation}</abbr>}
        {hint && <small>{hint}</small>}
      </dt>
      <dd>{value}</dd>
    </div>
  );
}
