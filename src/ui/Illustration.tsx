import { illustrationAspect, illustrationUrl } from "./illustrations";
import { Photo } from "./Photo";

interface Props {
  /** Folder and name, without the ending: "hinweise/offline". */
  name: string;
  /** Empty for mere decoration. */
  alt: string;
  fit?: "contain" | "cover";
  className?: string;
  /** Whether to load it at once, because it is in view when the screen opens. */
  priority?: boolean;
  position?: string;
}

/** Shows an illustration, or nothing at all when there is none of this name. */
export function Illustration({ name, alt, fit = "contain", className, priority, position }: Props) {
  const url = illustrationUrl(name);
  return (
    url && (
      <Photo
        className={`illu ${fit}${className ? ` ${className}` : ""}`}
        src={url}
        alt={alt}
        aria-hidden={alt === "" || undefined}
        // Only pictures that fill their place are large.
        sizes={fit === "contain" ? "(width < 700px) 15rem, 22vw" : undefined}
        loading={priority ? "eager" : "lazy"}
        fetchPriority={priority ? "high" : undefined}
        style={{ aspectRatio: illustrationAspect(name), objectPosition: position }}
      />
    )
  );
}
