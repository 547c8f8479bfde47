import type { PropsWithChildren, ReactNode } from "react";

interface Props {
  /** Id of the heading, which names the section for screen readers. */
  id: string;
  title: string;
  right?: ReactNode;
}

export function Section({ id, title, right, children }: PropsWithChildren<Props>) {
  return (
    <section className="section" aria-labelledby={id}>
      <div className="section-head">
        <h3 id={id}>{title}</h3>
        {right}
      </div>
      {children}
    </section>
  );
}
