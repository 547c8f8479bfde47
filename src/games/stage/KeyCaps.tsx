import "./widgets.css";

/** Caps of the keys or buttons to press, shown before the words that say what they do. */
export const KeyCaps = ({ keys }: { keys: readonly string[] }) => (
  <span className="g-keys">
    {keys.map((key) => (
      <kbd key={key} className="g-key" data-pad={key}>
        {key}
      </kbd>
    ))}
  </span>
);
