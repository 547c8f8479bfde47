import { useEffect, useState } from "react";
import { bytesToBase64 } from "../../core/bytes";
import type { RideAnalysis } from "../analysis/rideAnalysis";
import { canvasToPng, drawShareImage } from "../export/shareImage";
import type { RideRecord } from "../records";

export interface SharePicture {
  png: Uint8Array<ArrayBuffer>;
  url: string;
}

/** Drawing takes longer than a frame, so it waits until the rider stops typing. */
const pauseMs = 300;

/** Draws the picture of a ride to share. Null until the new bests are known and it has been drawn. */
export function useSharePicture(
  ride: RideRecord,
  analysis: RideAnalysis,
  title: string,
  newDurations: readonly number[] | null,
): SharePicture | null {
  const [picture, setPicture] = useState<SharePicture | null>(null);
  useEffect(() => {
    if (!newDurations) return undefined;
    let isCurrent = true;
    const draw = async () => {
      const png = await canvasToPng(drawShareImage(ride, analysis, title, newDurations));
      if (isCurrent) setPicture({ png, url: `data:image/png;base64,${bytesToBase64(png)}` });
    };
    const timer = setTimeout(
      () => void draw().catch((error: unknown) => console.warn("Kein Bild der Fahrt", error)),
      pauseMs,
    );
    return () => {
      isCurrent = false;
      clearTimeout(timer);
    };
  }, [ride, analysis, title, newDurations]);
  return picture;
}
