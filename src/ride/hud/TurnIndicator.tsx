import type { TurnInfo } from "../../world/records";
import { turnGlyph, turnText } from "./hudTexts";

const nearM = 60;

export function TurnIndicator({ turn }: { turn: TurnInfo }) {
  const text = turnText(turn);
  if (!text) return null;
  const { way, head } = turnGlyph(turn);
  return (
    <div
      className={`w-turn${turn.sharp ? " sharp" : ""}${turn.inM < nearM ? " near" : ""}`}
      role="img"
      aria-label={text.label}
    >
      <svg viewBox="0 0 60 70" aria-hidden="true">
        <path d={way} />
        <path className="head" d={head} />
      </svg>
      <span>{text.m} m</span>
    </div>
  );
}
