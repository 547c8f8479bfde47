import { useEffect, useId, useRef, type PropsWithChildren, type ReactNode, type SubmitEvent } from "react";
import { pageFocus } from "./navigation/focus";
import { useBackToClose } from "./useBackToClose";

interface Props {
  title: string;
  /** What stands beside the title. */
  aside?: ReactNode;
  className?: string;
  /** Called when the rider goes back. Without it, a step back goes to whatever lies behind the dialog. */
  onClose?: () => void;
  /** Turns the dialog into a form. */
  onSubmit?: (event: SubmitEvent) => void;
}

/** A dialog over the page. Focus stays inside, and begins on what is marked with `data-autofocus`. */
export function Dialog({ title, aside, className = "", onClose, onSubmit, children }: PropsWithChildren<Props>) {
  const id = useId();
  const cover = useRef<HTMLDivElement>(null);
  useBackToClose(onClose);
  useEffect(() => {
    const first = cover.current?.querySelector<HTMLElement>("[data-autofocus]");
    if (first) pageFocus.focusWithLastMode(first);
  }, []);

  const panel = `dialog ${className}`;
  const heading = <h2 id={id}>{title}</h2>;
  const content = (
    <>
      {aside ? (
        <header>
          {heading}
          {aside}
        </header>
      ) : (
        heading
      )}
      {children}
    </>
  );
  return (
    <div ref={cover} className="dialog-bg" role="dialog" aria-modal="true" aria-labelledby={id} data-nav-trap="">
      {onSubmit ? (
        <form className={panel} noValidate onSubmit={onSubmit}>
          {content}
        </form>
      ) : (
        <div className={panel}>{content}</div>
      )}
    </div>
  );
}
