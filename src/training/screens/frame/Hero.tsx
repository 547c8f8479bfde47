import type { ReactNode } from "react";
import { Figure } from "./Figure";
import type { TargetTone } from "./tones";

interface Props {
  label: string;
  /** What stands beside the label. */
  pill?: ReactNode;
  /** Zone whose colour fills the head of the card, unless the card of a step above it already shows a colour. */
  zone: number;
  value: string;
  unit: string;
  /** How close the rider is to the target. */
  tone?: TargetTone;
  target?: { label: string; value: string; unit?: string };
  extra?: ReactNode;
  /** Place of the gauge's needle, 0 to 1, with the target in the middle. */
  needle?: number;
}

/** The number that the rider looks at most, and how far it is from its target. */
export function Hero({ label, pill, zone, value, unit, tone, target, extra, needle }: Props) {
  return (
    <div className={`tr-hero${tone ? ` tone-${tone}` : ""}`}>
      <div className={`tr-hero-head zone-${zone}`}>
        <span>{label}</span>
        {pill}
      </div>
      <Figure value={value} unit={unit} />
      <div className="tr-hero-foot">
        {target && (
          <span>
            {target.label}{" "}
            <b>
              {target.value}
              {target.unit && <small>{`\u00a0${target.unit}`}</small>}
            </b>
          </span>
        )}
        {extra && <span>{extra}</span>}
      </div>
      {needle !== undefined && (
        <div className="tr-gauge" aria-hidden="true">
          <i style={{ left: `${needle * 100}%` }} />
        </div>
      )}
    </div>
  );
}
