import { playerColours } from "../kit/palette";

/** What somebody wears and rides. */
export interface RacerColours {
  jersey: string;
  accent: string;
  skin: string;
  frame: string;
  helmet: string;
}

/** Colours by racer id. */
export const racerColours: readonly RacerColours[] = [
  { jersey: playerColours[0], accent: "#2dd4bf", skin: "#e2a983", frame: "#f4f5f7", helmet: "#f4f5f7" },
  { jersey: playerColours[1], accent: "#161a21", skin: "#c48b66", frame: "#20262f", helmet: "#e9fbf8" },
  { jersey: playerColours[2], accent: "#ffc36b", skin: "#eec2a0", frame: "#2a2346", helmet: "#c9c4e8" },
  { jersey: playerColours[3], accent: "#161a21", skin: "#8d5a3c", frame: "#2b2a24", helmet: "#fff1c9" },
];
