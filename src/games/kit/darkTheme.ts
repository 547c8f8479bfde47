/** Whether the program shows itself in dark colours now. */
export function isDarkTheme(): boolean {
  if (typeof document === "undefined") return false;
  const { theme } = document.documentElement.dataset;
  return theme === "dark" || (theme !== "light" && matchMedia("(prefers-color-scheme: dark)").matches);
}
