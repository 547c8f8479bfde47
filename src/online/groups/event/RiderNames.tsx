import "./event.css";

const mostNames = 12;

/** Names of people, each with the dot that marks them on the road as well. */
export function RiderNames({ names }: { names: readonly string[] }) {
  return (
    <ul className="ev-names">
      {names.slice(0, mostNames).map((name, i) => (
        <li key={`${name}${i}`}>
          <i className="dot ok" />
          {name}
        </li>
      ))}
      {names.length > mostNames && <li>+{names.length - mostNames}</li>}
    </ul>
  );
}
