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
  // What is left to commit. The state above may lag behind when the field disappears.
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
    // Arrows, the field's own and the controllers', send plain events.
    if ((nativeEvent as Partial<globalThis.InputEvent>).inputType) return wait(target.value);
    wait(undefined);
    store(parseInBounds(target.value, { min, max }));
  };
  const onKeyDown = (event: KeyboardEvent) => {
    if (pending.current === undefined || (event.key !== "Enter" && event.key !== "Escape")) return;
    // Navigation leaves alone what was prevented.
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

/** In a field with the focus, browsers let the wheel change the number, although the rider only wants to see the rest of the page. */
export const scrollOn = ({ currentTarget }: WheelEvent<HTMLInputElement>): void => currentTarget.blur();

/** A browser that isn't German drops the comma, and 72,5 would become 725. */
export function commaToPoint(event: InputEvent<HTMLInputElement>): void {
  if (!event.data?.includes(",")) return;
  event.preventDefault();
  document.execCommand("insertText", false, event.data.replace(",", "."));
}
