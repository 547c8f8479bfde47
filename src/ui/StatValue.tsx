interface Props {
  label: string;
  /** As it should read: numbers have gone through `formatNumber`. */
  value: string | number;
  unit?: string;
}

/** Several of them stand side by side in an element of class `stats`. */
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
