import type { PropsWithChildren, ReactNode } from "react";
import { translate } from "../../i18n/translate";
import { SegmentedControl } from "../../ui/SegmentedControl";

interface RowProps {
  label: string;
  hint?: string;
}

/** A label with its control at the end, and a few words below. */
export const SettingsRow = ({ label, hint, children }: PropsWithChildren<RowProps>) => (
  <div className="settings-row">
    <div className="row">
      <span>{label}</span>
      {children}
    </div>
    {hint && <p className="note">{hint}</p>}
  </div>
);

interface ChoiceProps<T> extends RowProps {
  value: T;
  options: Readonly<Record<T & string, string>>;
  onChange: (value: T) => void;
}

/** `options` holds the label of each value, in the order shown. */
export function ChoiceRow<T extends string>({ label, hint, value, options, onChange }: ChoiceProps<T>) {
  const list = Object.entries<string>(options).map(([option, text]) => ({ value: option as T, label: text }));
  return (
    <SettingsRow label={label} hint={hint}>
      <SegmentedControl label={label} options={list} value={value} onChange={onChange} />
    </SettingsRow>
  );
}

export const SwitchRow = ({
  value,
  onChange,
  ...row
}: RowProps & { value: boolean; onChange: (value: boolean) => void }) => (
  <ChoiceRow
    {...row}
    value={value ? "on" : "off"}
    options={{ on: translate("An"), off: translate("Aus") }}
    onChange={(next) => onChange(next === "on")}
  />
);

export const SettingsCardHead = ({ title, sub, art }: { title: string; sub?: string; art?: ReactNode }) => (
  <div className="settings-card-head">
    <div>
      <h2>{title}</h2>
      {sub && <p className="note">{sub}</p>}
    </div>
    {art}
  </div>
);
