import type { ReactNode } from "react";
import { ArrowIcon } from "./icons";

interface Props {
  picture: ReactNode;
  kicker?: string;
  title: string;
  text: string;
  /** What happens when it is pressed. */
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
        {action && <span className="feature-action">{action}<ArrowIcon /></span>}
      </span>
    </button>
  );
}

export const Picture = ({ src }: { src: string }) => <img src={src} alt="" loading="lazy" decoding="async" />;
