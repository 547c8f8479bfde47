import "./charts.css";

/** What a drawing on a canvas needs to look like the screen around it. */
export interface ThemeColors {
  bg: string;
  card: string;
  line: string;
  text: string;
  dim: string;
  accent: string;
  /** Power zones 1 to 7. */
  zones: readonly string[];
  font: string;
}

/** Reads the colours of the current theme. */
export function themeColors(): ThemeColors {
  const probe = document.body.appendChild(document.createElement("span"));
  probe.hidden = true;
  const resolve = (variable: string, className = "") => {
    probe.className = className;
    probe.style.color = `var(${variable})`;
    return getComputedStyle(probe).color;
  };
  try {
    return {
      bg: resolve("--bg"),
      card: resolve("--bg-elev"),
      line: resolve("--line"),
      text: resolve("--text"),
      dim: resolve("--text-dim"),
      accent: resolve("--accent"),
      zones: Array.from({ length: 7 }, (_, zone) => resolve("--tone", `zone-${zone}`)),
      font: getComputedStyle(document.documentElement).getPropertyValue("--font").trim() || "system-ui, sans-serif",
    };
  } finally {
    probe.remove();
  }
}
