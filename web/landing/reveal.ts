/**
 * Calls `say` with whether an element can be seen, at first and after each change. If several changes arrive together,
 * only the last one is reported.
 */
export function followSight(
  element: Element,
  say: (isSeen: boolean) => void,
  options?: IntersectionObserverInit,
): IntersectionObserver {
  const observer = new IntersectionObserver((entries) => say(entries.at(-1)!.isIntersecting), options);
  observer.observe(element);
  return observer;
}

/** Calls `act` once for each element, when as much of it can be seen as `options` ask for. */
function onceSeen(
  elements: readonly HTMLElement[],
  options: IntersectionObserverInit,
  act: (element: HTMLElement) => void,
): void {
  if (!("IntersectionObserver" in window)) {
    elements.forEach(act);
    return;
  }
  const observer = new IntersectionObserver((entries) => {
    for (const { target, isIntersecting } of entries) {
      if (!isIntersecting) continue;
      observer.unobserve(target);
      act(target as HTMLElement);
    }
  }, options);
  for (const element of elements) observer.observe(element);
}

const all = (selector: string) => [...document.querySelectorAll<HTMLElement>(selector)];

export function reveal(isCalm: boolean): void {
  const show = (element: HTMLElement) => element.classList.add("da");
  if (isCalm) all(".zeig").forEach(show);
  else onceSeen(all(".zeig"), { threshold: 0.12, rootMargin: "0px 0px -8%" }, show);
}

const countMs = 900;

/** Number that a counter shows after `ms`. It counts fast at first, then slower. */
export const countAt = (number: number, ms: number): number =>
  Math.round(number * (1 - (1 - Math.min(ms / countMs, 1)) ** 3));

export function countUp(): void {
  const counters = all("[data-zahl]").filter(({ dataset }) => Number(dataset.zahl) > 0);
  onceSeen(counters, { threshold: 0.6 }, (counter) => {
    const number = Number(counter.dataset.zahl);
    const startMs = performance.now();
    counter.textContent = "0";
    counter.classList.add("da");
    requestAnimationFrame(function step(nowMs) {
      const ms = Math.max(0, nowMs - startMs);
      counter.textContent = String(countAt(number, ms));
      if (ms < countMs) requestAnimationFrame(step);
    });
  });
}
