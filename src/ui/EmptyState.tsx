import type { PropsWithChildren } from "react";
import { Illustration } from "./Illustration";

interface Props {
  /** Name of the picture, as `Illustration` takes it. */
  picture: string;
  alt: string;
  title: string;
}

/** Fills a screen that has nothing to show yet, and says what will come. */
export const EmptyState = ({ picture, alt, title, children }: PropsWithChildren<Props>) => (
  <div className="empty-state">
    <Illustration name={picture} alt={alt} priority />
    <div>
      <h2>{title}</h2>
      {children}
    </div>
  </div>
);
