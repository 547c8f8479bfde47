export interface SegmentedOption<T> {
  value: T;
  label: string;
  /** A few words below the label. */
  hint?: string;
  disabled?: boolean;
}

interface Props<T> {
  /** Name of the control for screen readers. It isn't shown: a visible label is up to the screen. */
  label: string;
  options: readonly SegmentedOption<T>[];
  value: T;
  /** Also called when the chosen option is pressed again. */
  onChange: (value: T) => void;
}

export function SegmentedControl<T extends string | number>({ label, options, value, onChange }: Props<T>) {
  return (
    <div className="seg" role="group" aria-label={label}>
      {options.map((option) => (
        <button
          key={option.value}
          type="button"
          aria-pressed={option.value === value}
          disabled={option.disabled}
          onClick={() => onChange(option.value)}
        >
          {option.label}
          {option.hint && <span className="seg-hint">{option.hint}</span>}
        </button>
      ))}
    </div>
  );
}
