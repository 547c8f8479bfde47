import "./widgets.css";

/** What to press, before the words that say what it does. */
export const KeyCaps = ({ keys }: { keys: readonly string[] }) => (
  <span className="g-keys">
    {keys.map((key) => (
      <kbd key={key} className="g-key" data-pad={key}>
        {key}
      </kbd>
    ))}
  </span>
);
