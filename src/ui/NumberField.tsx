import {
  useEffect,
  useEffectEvent,
  useRef,
  useState,
  type ChangeEvent,
  type InputEvent,
  type KeyboardEvent,
  type WheelEvent,
} from "react";
import { parseClamped, parseInBounds } from "./numberText";

interface Props {
  label: string;
  value: number;
  min: number;
  max: number;
  step?: number;
  unit?: string;
  onChange: (value: number) => void;
}

/** Typed text waits until the rider leaves the field or presses Enter; Escape drops it. Steps count at once. */
export function NumberField({ label, value, min, max, step = 1, unit, onChange }: Props) {
  const [typed, setTyped] = useState<string>();
  // Typed text that hasn't been stored yet. The state above may be outdated by the time the field disappears.
  const pending = useRef<string>(undefined);
  const pointed = useRef(false);
  const id = `f-${label.replace(/\W+/g, "-")}`;

  const wait = (text: string | undefined) => {
    pending.current = text;
    setTyped(text);
  };
  const store = (next: number | undefined) => {
    if (next !== undefined && next !== value) onChange(next);
  };
  const commit = () => {
    const text = pending.current;
    if (text === undefined) return;
    wait(undefined);
    store(parseClamped(text, { min, max }));
  };
  const commitLast = useEffectEvent(commit);
  useEffect(() => () => commitLast(), []);

  const onInput = ({ target, nativeEvent }: ChangeEvent<HTMLInputElement>) => {
    // Only typing has an `inputType`. Steps don't, whether they come from the field's own arrows or from a controller.
    if ((nativeEvent as Partial<globalThis.InputEvent>).inputType) return wait(target.value);
    wait(undefined);
    store(parseInBounds(target.value, { min, max }));
  };
  const onKeyDown = (event: KeyboardEvent) => {
    if (pending.current === undefined || (event.key !== "Enter" && event.key !== "Escape")) return;
    // The navigation ignores keys whose default was prevented.
    event.preventDefault();
    if (event.key === "Enter") commit();
    else wait(undefined);
  };
  return (
    <div
      className="field"
      onPointerDown={() => {
        pointed.current = true;
      }}
      onPointerCancel={() => {
        pointed.current = false;
      }}
    >
      <label htmlFor={id}>{unit ? `${label} (${unit})` : label}</label>
      <input
        id={id}
        type="number"
        inputMode="decimal"
        min={min}
        max={max}
        step={step}
        value={typed ?? String(value)}
        onFocus={({ target }) => {
          if (!pointed.current) target.select();
        }}
        onBlur={() => {
          pointed.current = false;
          commit();
        }}
        onBeforeInput={commaToPoint}
        onChange={onInput}
        onKeyDown={onKeyDown}
        onWheel={scrollOn}
      />
    </div>
  );
}

/**
 * Takes the focus away when the wheel turns. Otherwise, browsers would change the number of a focused field, although
 * the rider only wants to scroll the page.
 */
export const scrollOn = ({ currentTarget }: WheelEvent<HTMLInputElement>): void => currentTarget.blur();

/**
 * Types a point in place of a comma. A browser that isn't set to German would drop the comma, and 72,5 would become
 * 725.
 */
export function commaToPoint(event: InputEvent<HTMLInputElement>): void {
  if (!event.data?.includes(",")) return;
  event.preventDefault();
  document.execCommand("insertText", false, event.data.replace(",", "."));
}
