import type { ReactNode } from "react";
import { Photo } from "../../ui/Photo";
import { ArrowIcon } from "./icons";

interface Props {
  picture: ReactNode;
  kicker?: string;
  title: string;
  text: string;
  /** Words that say what a press does, such as "Termine ansehen". */
  action?: string;
  onPress: () => void;
}

/** A large picture that leads to one of the main areas. */
export function FeatureCard({ picture, kicker, title, text, action, onPress }: Props) {
  return (
    <button type="button" className="feature" onClick={onPress}>
      {picture}
      <span className="feature-text night">
        {kicker && <span className="kicker">{kicker}</span>}
        <b>{title}</b>
        <span>{text}</span>
        {action && (
          <span className="feature-action">
            {action}
            <ArrowIcon />
          </span>
        )}
      </span>
    </button>
  );
}

export const FeaturePicture = ({ src }: { src: string }) => (
  <Photo src={src} loading="lazy" sizes="(width >= 900px) 30vw, (width >= 560px) 66vw, 15rem" />
);
