/** Riders on their way over the hills, and the clock that they started by. */
export const EventsCardArt = () => (
  <svg className="events-art night" viewBox="0 0 320 140" preserveAspectRatio="xMidYMax slice" aria-hidden="true">
    <path className="far" d="M0 92C46 66 92 62 138 82S230 62 320 44V140H0Z" />
    <path className="near" d="M0 122C70 118 120 116 176 100S268 66 320 62V140H0Z" />
    <path className="road" d="M70 132C132 128 190 116 236 98S292 78 320 76" />
    <g className="riders">
      <circle cx="272" cy="80" r="8" className="leader" />
      <circle cx="243" cy="91" r="6" />
      <circle cx="217" cy="101" r="6" className="dim" />
      <circle cx="189" cy="110" r="6" />
      <circle cx="160" cy="117" r="6" className="dim" />
    </g>
    <circle className="clock" cx="262" cy="31" r="17" />
    <path className="clock" d="M262 20V31L270 36" />
  </svg>
);
