import type { GameDefinition } from "../records";
import { KeyCaps } from "./KeyCaps";

/** The rules of a game, at most four lines: nobody keeps more in mind. */
export const HowToList = ({ def }: { def: GameDefinition }) => (
  <ul className="g-howto">
    {def
      .howTo()
      .slice(0, 4)
      .map(({ keys, text }) => (
        <li key={text}>
          <KeyCaps keys={keys} />
          <span>{text}</span>
        </li>
      ))}
  </ul>
);
