import { useId } from "react";

interface Props {
  /** Names the slider and includes its value. */
  label: string;
  min: number;
  max: number;
  step: number;
  value: number;
  onChange: (value: number) => void;
}

export function RangeField({ label, min, max, step, value, onChange }: Props) {
  const id = useId();
  return (
    <div className="field range-field">
      <label htmlFor={id}>{label}</label>
      <input
        id={id}
        type="range"
        min={min}
        max={max}
        step={step}
        value={value}
        onChange={({ target }) => onChange(Number(target.value))}
      />
    </div>
  );
}
