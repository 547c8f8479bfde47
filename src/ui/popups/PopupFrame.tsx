import type { PropsWithChildren } from "react";
import { closePopupAndRefocus } from "./closing";

interface Props { field: HTMLElement; title: string; className: string }

/** The dialog around a popup. A press beside the panel cancels. */
export function PopupFrame({ field, title, className, children }: PropsWithChildren<Props>) {
  return (
    <div
      className="nav-pop-bg" data-nav-trap="" role="dialog" aria-modal="true" aria-label={title}
      onPointerDown={(event) => { if (event.target === event.currentTarget) closePopupAndRefocus(field); }}
    >
      <div className={`nav-pop ${className}`}>{children}</div>
    </div>
  );
}
