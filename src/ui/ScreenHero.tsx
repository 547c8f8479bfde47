import type { PropsWithChildren } from "react";
import { Hills } from "./Hills";
import { Photo } from "./Photo";

interface Props {
  /** A picture's address; the banner also stands without one. */
  img?: string;
  /** The point that stays in view when the picture is cut, such as "50% 60%". */
  position?: string;
  kicker?: string;
  title: string;
  sub?: string;
  compact?: boolean;
}

/** The banner that names a screen. Its children are the buttons below the text. */
export function ScreenHero({ img, position, kicker, title, sub, compact, children }: PropsWithChildren<Props>) {
  return (
    <section className={`screen-hero night${img ? "" : " no-img"}${compact ? " compact" : ""}`}>
      {img ? (
        <Photo
          className="screen-hero-img"
          src={img}
          sizes="(width < 700px) 20rem, 100vw"
          style={{ objectPosition: position }}
        />
      ) : (
        <Hills />
      )}
      <div className="screen-hero-body">
        {kicker && <p className="kicker">{kicker}</p>}
        <h1>{title}</h1>
        {sub && <p className="sub">{sub}</p>}
        {children && <div className="screen-hero-actions">{children}</div>}
      </div>
    </section>
  );
}
