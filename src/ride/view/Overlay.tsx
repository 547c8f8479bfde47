import { useId, type PropsWithChildren, type ReactNode } from "react";

interface Props { title: string; aside?: ReactNode; className?: string }

/** A card over the stopped ride. Focus stays inside while there is something to press. */
export function Overlay({ title, aside, className = "", children }: PropsWithChildren<Props>) {
  const heading = useId();
  return (
    <div className={`w-overlay night ${className}`} role="dialog" aria-modal="true" aria-labelledby={heading} data-nav-trap>
      <div className="rx-card">
        <header><h1 id={heading}>{title}</h1>{aside}</header>
        {children}
      </div>
    </div>
  );
}
