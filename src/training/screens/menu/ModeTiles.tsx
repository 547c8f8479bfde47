import { Photo } from "../../../ui/Photo";

/** Line drawings on a grid of 24 by 24. */
const modeIcons = {
  free: "M2 18l5-6 3.5 3.5L16 7l6 5",
  erg: "M12 7.5a4.5 4.5 0 1 0 0 9 4.5 4.5 0 0 0 0-9M12 1.5v2.5M12 20v2.5M1.5 12H4M20 12h2.5M4.6 4.6l1.8 1.8M17.6 17.6l1.8 1.8M4.6 19.4l1.8-1.8M17.6 6.4l1.8-1.8",
  workouts: "M4 20v-4M9.3 20v-7.5M14.7 20V9M20 20V4",
  hr: "M12 20.5C5.5 15.8 2.5 12.4 2.5 8.7a4.7 4.7 0 0 1 9.5-1.2 4.7 4.7 0 0 1 9.5 1.2c0 3.7-3 7.1-9.5 11.8z",
  ramp: "M2.5 20.5h4.75v-5H12v-5h4.75v-5h4.75",
  ftp20: "M12 6a7.5 7.5 0 1 0 0 15 7.5 7.5 0 0 0 0-15M12 9.5v4l2.5 2M9.5 2.5h5M18.5 6.5l1.5-1.5",
} as const;

export type ModeIcon = keyof typeof modeIcons;

export const TileIcon = ({ icon }: { icon: ModeIcon }) => (
  <svg className="tile-icon" viewBox="0 0 24 24" aria-hidden="true">
    <path d={modeIcons[icon]} />
  </svg>
);

interface SmallProps {
  tone: "accent" | "teal" | "violet" | "red" | "gold";
  /** What is special about this way to train, in a word or two. */
  tag: string;
  title: string;
  sub: string;
  icon: ModeIcon;
  onPress: () => void;
}

interface Props extends SmallProps {
  /** Takes the focus when the screen opens. */
  first?: boolean;
  img?: string;
  /** The part of the picture that stays in sight when it is cropped, as CSS `object-position`. */
  focus?: string;
}

export function ModeTile({ first, tone, img, focus, tag, title, sub, icon, onPress }: Props) {
  return (
    <button
      type="button"
      className={`mode-tile tone-${tone}`}
      data-autofocus={first ? "" : undefined}
      onClick={onPress}
    >
      <span className="mode-picture night">
        {img && <Photo src={img} sizes="(width < 700px) 15rem, 33vw" style={{ objectPosition: focus }} />}
        <TileIcon icon={icon} />
        <span className="mode-tag">{tag}</span>
      </span>
      <span className="mode-text">
        <b>{title}</b>
        <span>{sub}</span>
      </span>
    </button>
  );
}

export function SmallModeTile({ tone, tag, title, sub, icon, onPress }: SmallProps) {
  return (
    <button type="button" className={`mode-tile small tone-${tone}`} onClick={onPress}>
      <TileIcon icon={icon} />
      <span className="mode-text">
        <b>{title}</b>
        <span>{sub}</span>
      </span>
      <span className="mode-tag">{tag}</span>
    </button>
  );
}
