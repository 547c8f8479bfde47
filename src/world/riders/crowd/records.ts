import type { Group, Vector3 } from "three";

export type CrowdScene = "city" | "country" | "summer" | "cold";
export type ClipName = "Walk" | "Run" | "Idle" | "Clap" | "Wave" | "Sit";
export type CrowdQuality = "low" | "medium" | "high";

/** Where somebody is in this frame, in the space of the crowd's group. */
export interface CrowdState {
  x: number;
  /** Height; without one, the last stays. Below −100 nobody is there. */
  y?: number;
  z: number;
  /** Heading about +Y; 0 looks to +Z. */
  dirRad: number;
  speed: number;
}

/** Somebody beside the road. Colours are sRGB integers; a missing one leaves the model's own. */
export interface CrowdMember extends CrowdState {
  /** What they do while they stand. */
  clip?: ClipName;
  /** Any number. Its fraction is where their clip begins; it also picks figure and clothes. */
  phase: number;
  scale?: number;
  /** A figure by its id or its place in the catalog; otherwise one that fits. */
  style?: string | number;
  /** Limits the figures, and chooses the cut of their clothes and, but for a city, the colours. */
  scene?: CrowdScene;
  /** Cut of their clothes, as the sum of some `cuts`; by chance when missing. */
  cut?: number;
  /** Whether they should wear a coat. Without `coatColor`, it takes the colour of the top. */
  coat?: boolean;
  coatColor?: number;
  top?: number;
  bottom?: number;
  skin?: number;
  /** The nearest hair colour that people have is taken. */
  hair?: number;
}

export interface PedestrianCrowd {
  /** Holds the people. It is named "passanten", and already in its parent. */
  readonly object: Group;
  /** Settles when everybody can be seen. Never rejects. */
  readonly ready: Promise<void>;
  /**
   * Moves the crowd on by one frame. States come in the order of the members; those without one stay where they are.
   */
  update: (elapsedS: number, states?: readonly CrowdState[], camera?: Vector3) => void;
  /** Whether a member was drawn with the last update. `member` is their place in the list. */
  isDrawn: (member: number) => boolean;
  dispose: () => void;
}
