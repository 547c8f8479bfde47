import { memo } from "react";
import { mountains, shoreLength, waterline, woods } from "./lakeShapes";
import { Rider } from "./Rider";

/** Land and its reflection. It moves as one picture, which costs next to nothing. */
const Shore = ({ name, land }: { name: string; land: string }) => (
  <svg className={`shore ${name}`} viewBox={`0 0 ${2 * shoreLength} 900`} aria-hidden="true">
    <path d={land} />
    <path className="reflection" d={land} transform={`translate(0 ${1.6 * waterline}) scale(1 -0.6)`} />
  </svg>
);

/**
 * Drawing of somebody who rides past a lake and its mountains: in the evening, or in the morning in the light theme.
 */
export const LakeRide = memo(function LakeRide() {
  return (
    <div className="lake-ride" aria-hidden="true">
      <div className="lake-stage">
        <div className="sun" />
        <Shore name="far" land={mountains()} />
        <Shore name="middle" land={woods()} />
        <div className="glitter" />
        <div className="road" />
        <div className="posts" />
        <Rider />
      </div>
    </div>
  );
});
