import type { Group, Vector3 } from "three";

export type CrowdScene = "city" | "country" | "summer" | "cold";
export type ClipName = "Walk" | "Run" | "Idle" | "Clap" | "Wave" | "Sit";
export type CrowdQuality = "low" | "medium" | "high";

/** Where somebody is in this frame, in the space of the crowd's group. */
export interface CrowdState {
  x: number;
  /** The last one without. Below -100 nobody is there. */
  y?: number;
  z: number;
  /** Heading about +Y; 0 looks to +Z. */
  dirRad: number;
  speed: number;
}

/** Somebody beside the road. Colours are sRGB integers; the model's own without. */
export interface CrowdMember extends CrowdState {
  /** What they do while they stand. */
  clip?: ClipName;
  /** Any number. Its fraction is where their clip begins; it also picks figure and clothes. */
  phase: number;
  scale?: number;
  /** A figure by its id or its place in the catalog; otherwise one that fits. */
  style?: string | number;
  /** Limits the figures and, but for a city, chooses the clothes. */
  scene?: CrowdScene;
  /** Of their clothes, the sum of some `cuts`; by chance without. */
  cut?: number;
  /** Whether they should wear one. It takes the colour of the top without its own. */
  coat?: boolean;
  coatColor?: number;
  top?: number;
  bottom?: number;
  skin?: number;
  /** The nearest hair colour that people have is taken. */
  hair?: number;
}

export interface PedestrianCrowd {
  /** Named "passanten", and already in its parent. */
  readonly object: Group;
  /** Settles when everybody can be seen. Never rejects. */
  readonly ready: Promise<void>;
  /** One frame further. States come in the order of the members; those without one stay where they are. */
  update: (elapsedS: number, states?: readonly CrowdState[], camera?: Vector3) => void;
  /** Whether one of its members was drawn with the last update; each by their place in the list. */
  isDrawn: (member: number) => boolean;
  dispose: () => void;
}
