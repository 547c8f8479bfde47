import type { CSSProperties } from "react";

/** Estimates how wide a text is, in digits: points, commas and colons count half. */
const widthOf = (text: string): number => text.length - 0.5 * text.replace(/[^.,:]/g, "").length;

/** A number as large as its tile allows: long ones get smaller before they would be cut. */
export function Figure({ value, unit = "" }: { value: string; unit?: string }) {
  const width = widthOf(value) + 0.3 * widthOf(unit);
  return (
    <b className="tr-figure" style={{ "--width": width.toFixed(2) } as CSSProperties}>
      {value}
      {unit && <small>{unit}</small>}
    </b>
  );
}
