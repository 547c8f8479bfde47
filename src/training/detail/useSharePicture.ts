import { useEffect, useState } from "react";
import type { RideAnalysis } from "../analysis/rideAnalysis";
import { drawShareImage } from "../export/shareImage";
import type { RideRecord } from "../records";

export interface SharePicture { canvas: HTMLCanvasElement; url: string }

/** Drawing and packing it takes as long as two frames, so it waits until the rider stops typing. */
const pauseMs = 300;

/** Null until the new bests are known. */
export function useSharePicture(ride: RideRecord, analysis: RideAnalysis, title: string, newDurations: readonly number[] | null): SharePicture | null {
  const [picture, setPicture] = useState<SharePicture | null>(null);
  useEffect(() => {
    if (!newDurations) return undefined;
    const timer = setTimeout(() => {
      const canvas = drawShareImage(ride, analysis, title, newDurations);
      setPicture({ canvas, url: canvas.toDataURL("image/png") });
    }, pauseMs);
    return () => clearTimeout(timer);
  }, [ride, analysis, title, newDurations]);
  return picture;
}
