interface Props {
  label: string;
  /** Shown as it is: format numbers with `formatNumber` first. */
  value: string | number;
  unit?: string;
}

/** A value with its label and unit. Several of them stand side by side in an element of class `stats`. */
export function StatValue({ label, value, unit }: Props) {
  return (
    <div className="stat">
      <span className="label">{label}</span>
      <span className="value">
        {value}
        {unit && <span className="unit">{unit}</span>}
      </span>
    </div>
  );
}
