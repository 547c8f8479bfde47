import { useRef, type PropsWithChildren } from "react";
import { closePopupAndRefocus } from "./closing";

interface Props {
  field: HTMLElement;
  title: string;
  className: string;
}

/** The dialog around a popup. A press beside the panel cancels. */
export function PopupFrame({ field, title, className, children }: PropsWithChildren<Props>) {
  const beganBeside = useRef(false);
  return (
    <div
      className="nav-pop-bg"
      data-nav-trap=""
      role="dialog"
      aria-modal="true"
      aria-label={title}
      onPointerDown={({ target, currentTarget }) => {
        beganBeside.current = target === currentTarget;
      }}
      // Closes only when the press is over. On a touch screen, the click would otherwise go to what lies below.
      onClick={({ target, currentTarget }) => {
        if (beganBeside.current && target === currentTarget) closePopupAndRefocus(field);
      }}
    >
      <div className={`nav-pop ${className}`}>{children}</div>
    </div>
  );
}
