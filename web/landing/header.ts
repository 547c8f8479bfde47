import { followSight } from "./reveal";

/**
 * Sets up the menu of narrow screens, the header's background, and the bar that offers to start wherever no other
 * button does.
 */
export function installHeader(): void {
  installMenu();
  const hero = document.querySelector(".hero");
  if (!hero || !("IntersectionObserver" in window)) return;
  const header = document.querySelector("header");
  followSight(hero, (isSeen) => header?.classList.toggle("fest", !isSeen), { rootMargin: "-80px 0px 0px" });

  const bar = document.getElementById("leiste");
  if (!bar) return;
  const seen = new Map<Element, boolean>();
  const observer = new IntersectionObserver((entries) => {
    for (const { target, isIntersecting } of entries) seen.set(target, isIntersecting);
    const isShown = ![...seen.values()].includes(true);
    bar.classList.toggle("an", isShown);
    bar.setAttribute("aria-hidden", String(!isShown));
    bar.querySelector("a")?.setAttribute("tabindex", isShown ? "0" : "-1");
  });
  for (const section of [hero, document.getElementById("schluss")]) if (section) observer.observe(section);
}

export function closeMenu(): boolean {
  const wasOpen = document.getElementById("nav")?.classList.contains("offen") ?? false;
  document.getElementById("nav")?.classList.remove("offen");
  document.getElementById("menu-knopf")?.setAttribute("aria-expanded", "false");
  return wasOpen;
}

function installMenu(): void {
  const [nav, button] = ["nav", "menu-knopf"].map((id) => document.getElementById(id));
  if (!nav || !button) return;
  button.addEventListener("click", () => button.setAttribute("aria-expanded", String(nav.classList.toggle("offen"))));
  nav.addEventListener("click", ({ target }) => {
    if ((target as Element).closest("a")) closeMenu();
  });
  document.addEventListener("keydown", ({ key }) => {
    if (key === "Escape" && closeMenu()) button.focus();
  });
}
