export const PlayIcon = () => (
  <svg viewBox="0 0 24 24" aria-hidden="true" className="g-play">
    <path d="M7 4.5v15l12-7.5z" />
  </svg>
);
