import { useEffect, useLayoutEffect, useRef } from "react";
import { forgetMovingNumber, MovingNumber, setMovingNumber } from "./movingNumbers";

/** Shows a number that runs smoothly from one value to the next, which come five times a second. */
export function AnimatedNumber({ value, digits = 0 }: { value: number; digits?: number }) {
  const element = useRef<HTMLSpanElement>(null);
  const number = useRef<MovingNumber>(undefined);
  const first = useRef(value);
  useLayoutEffect(() => {
    const made = (number.current = new MovingNumber(element.current!, first.current, digits));
    return () => forgetMovingNumber(made);
  }, [digits]);
  useEffect(() => {
    if (number.current) setMovingNumber(number.current, value);
  }, [value, digits]);
  return <span ref={element} />;
}
