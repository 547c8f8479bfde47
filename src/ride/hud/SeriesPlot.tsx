import { useId, useLayoutEffect, useMemo, useRef } from "react";
import { formatNumber } from "../../i18n/format";
import { prefersReducedMotion } from "../../ui/reducedMotion";
import { type ChartScale, plotHeight, plotStep, plotWidth, plotY, seriesPaths } from "./chartScales";

interface Props {
  values: readonly (number | null)[];
  spanS: number;
  scale: ChartScale;
  referenceLabel?: string;
  /** Rises with every second that has passed. */
  version: number;
}

const box = { viewBox: `0 0 ${plotWidth} ${plotHeight}`, preserveAspectRatio: "none" } as const;

/** A line through the zones, in the colour of the zone it is in. */
export function SeriesPlot({ values, spanS, scale, referenceLabel, version }: Props) {
  const gradient = useId();
  const moving = useRef<SVGSVGElement>(null);
  const { line, area } = useMemo(() => seriesPaths(values, spanS, scale), [values, spanS, scale]);
  const minutes = Math.round(spanS / 60);
  const paint = scale.bands.length > 0 ? `url(#${gradient})` : undefined;
  const newest = values.slice(-3).findLast((value) => value !== null);
  const share = (value: number) => plotY(value, scale) / plotHeight;

  // Slides the whole picture with a transform instead of redrawing its paths: that costs the page nothing.
  useLayoutEffect(() => {
    if (prefersReducedMotion()) return undefined;
    const step = `translateX(${(plotStep(spanS) / plotWidth) * 100}%)`;
    const slide = moving.current?.animate([{ transform: step }, { transform: "none" }], 1000);
    return () => slide?.cancel();
  }, [version, spanS]);

  return (
    <div className="ch-plot">
      <span className="ch-tick">{formatNumber(scale.high)}</span>
      {scale.reference !== null && (
        <span
          className={`ch-reference${share(scale.reference) > 0.6 ? " above" : ""}`}
          style={{ top: `${share(scale.reference) * 100}%` }}
        >
          {referenceLabel} {formatNumber(scale.reference)}
        </span>
      )}
      <div className="ch-field">
        <svg {...box} aria-hidden="true">
          {scale.bands.map(({ low, high, tone }) => (
            <rect
              key={tone}
              className={`band zone-${tone}`}
              y={plotY(high, scale)}
              width={plotWidth}
              height={plotY(low, scale) - plotY(high, scale)}
            />
          ))}
          {Array.from({ length: minutes - 1 }, (_, k) => (
            <path key={k} className="grid" d={`M${plotWidth - ((k + 1) * plotWidth) / minutes} 0V${plotHeight}`} />
          ))}
          {scale.reference !== null && (
            <path className="reference" d={`M0 ${plotY(scale.reference, scale)}H${plotWidth}`} />
          )}
        </svg>
        <svg {...box} ref={moving} aria-hidden="true">
          <linearGradient id={gradient} gradientUnits="userSpaceOnUse" x1="0" x2="0" y1="0" y2={plotHeight}>
            {scale.bands
              .toReversed()
              .flatMap(({ low, high, tone }) =>
                [high, low].map((edge) => (
                  <stop key={`${tone}:${edge}`} className={`zone-${tone}`} offset={share(edge)} />
                )),
              )}
          </linearGradient>
          <path className="area" d={area} style={{ fill: paint }} />
          <path className="line" d={line} style={{ stroke: paint }} />
        </svg>
        {newest !== undefined && newest !== null && <i className="ch-dot" style={{ top: `${share(newest) * 100}%` }} />}
      </div>
    </div>
  );
}
