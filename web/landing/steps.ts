/** One panel at a time, chosen by click or, with the focus on a tab, by arrows, Home and End. */
export function installTabs(): void {
  const tabs = [...document.querySelectorAll<HTMLElement>("[data-reiter]")];
  const select = (chosen: HTMLElement) => {
    for (const tab of tabs) {
      const isChosen = tab === chosen;
      tab.setAttribute("aria-selected", String(isChosen));
      tab.tabIndex = isChosen ? 0 : -1;
      const panel = document.getElementById(tab.getAttribute("aria-controls") ?? "");
      if (panel) panel.hidden = !isChosen;
    }
  };
  for (const [i, tab] of tabs.entries()) {
    const targets: Readonly<Record<string, number>> = {
      ArrowRight: i + 1,
      ArrowLeft: i - 1 + tabs.length,
      Home: 0,
      End: tabs.length - 1,
    };
    tab.addEventListener("click", () => select(tab));
    tab.addEventListener("keydown", (event) => {
      if (!(event.key in targets)) return;
      event.preventDefault();
      const next = tabs[targets[event.key] % tabs.length];
      select(next);
      next.focus();
    });
  }
  if (tabs.length > 0) select(tabs.find((tab) => tab.getAttribute("aria-selected") === "true") ?? tabs[0]);
  document.querySelector(".panels")?.classList.add("ready");
}

const gapPx = 16;
const usualCardPx = 320;

export function installCarousel(isCalm: boolean): void {
  const carousel = document.getElementById("karussell");
  for (const button of document.querySelectorAll<HTMLElement>("[data-schritt]")) {
    button.addEventListener("click", () => {
      const widthPx = carousel?.firstElementChild?.getBoundingClientRect().width || usualCardPx;
      carousel?.scrollBy({
        left: Number(button.dataset.schritt) * (widthPx + gapPx),
        behavior: isCalm ? "auto" : "smooth",
      });
    });
  }
}
