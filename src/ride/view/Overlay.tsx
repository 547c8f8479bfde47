import { useId, type KeyboardEvent, type PropsWithChildren, type ReactNode } from "react";

interface Props {
  title: string;
  aside?: ReactNode;
  className?: string;
}

/**
 * Ignores the repeats of a held key. Enter would press its button again and again, and Space the one that has the focus
 * by then.
 */
const pressOnce = (event: KeyboardEvent) => {
  if (event.repeat && (event.key === "Enter" || event.key === " ")) event.preventDefault();
};

/** A card over the stopped ride. Focus stays inside while there is something to press. */
export function Overlay({ title, aside, className = "", children }: PropsWithChildren<Props>) {
  const heading = useId();
  return (
    <div
      className={`w-overlay night ${className}`}
      role="dialog"
      aria-modal="true"
      aria-labelledby={heading}
      data-nav-trap
      onKeyDown={pressOnce}
    >
      <div className="rx-card">
        <header>
          <h1 id={heading}>{title}</h1>
          {aside}
        </header>
        {children}
      </div>
    </div>
  );
}
