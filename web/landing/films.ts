import { followSight } from "./reveal";

interface Connection {
  saveData?: boolean;
  effectiveType?: string;
}

const narrowPx = 800;
const largePx = 1700;

/** The end of a film's file name: `-960` for narrow windows, `-1920` for large ones, nothing for the usual size. */
export function heroFilmSize(widthPx: number, scale: number): string {
  if (widthPx < narrowPx) return "-960";
  return widthPx * Math.min(scale, 2) > largePx ? "-1920" : "";
}

const filmOf = (id: string) => {
  const film = document.getElementById(id);
  return film instanceof HTMLVideoElement ? film : undefined;
};
const addressOf = ({ dataset: { film = "" } }: HTMLVideoElement, size: string) => film.replace(/(?=\.\w+$)/, size);
/** Browsers may refuse to play, and then the picture stays. */
const play = (film: HTMLVideoElement) => void film.play().catch(() => {});

export function installFilms(isCalm: boolean): void {
  if (!("IntersectionObserver" in window)) return;
  const { saveData = false, effectiveType = "" } = (navigator as { connection?: Connection }).connection ?? {};

  const hero = filmOf("hero-film");
  if (hero && !isCalm && !saveData) {
    const button = document.getElementById("film-pause");
    let isStopped = false;
    hero.addEventListener("playing", () => {
      hero.classList.add("laeuft");
      if (button) button.hidden = false;
    });
    button?.addEventListener("click", () => {
      isStopped = !isStopped;
      button.setAttribute("aria-pressed", String(isStopped));
      if (isStopped) hero.pause();
      else play(hero);
    });
    // Waits until the page has loaded, so that the first screen has the connection to itself.
    addEventListener(
      "load",
      () => {
        hero.src = addressOf(hero, heroFilmSize(innerWidth, devicePixelRatio));
        let isSeen = false;
        const goOn = () => (isSeen && !isStopped ? play(hero) : hero.pause());
        followSight(hero, (isNowSeen) => {
          isSeen = isNowSeen;
          goOn();
        });
        // Browsers may stop a film when its page is left, and leave it so for whoever comes back.
        addEventListener("pageshow", goOn);
      },
      { once: true },
    );
  }

  const cinema = filmOf("kino-film");
  if (!cinema) return;
  let playsItself = !isCalm && !saveData && !/2g|3g/.test(effectiveType);
  const fetchFilm = () => {
    if (cinema.src) return;
    cinema.poster = addressOf(cinema, "").replace(/\w+$/, "avif");
    cinema.src = addressOf(cinema, innerWidth < narrowPx ? "-960" : "");
  };
  const near = followSight(
    cinema,
    (isNear) => {
      if (!isNear) return;
      near.disconnect();
      fetchFilm();
    },
    { rootMargin: "200px" },
  );
  followSight(cinema, (isSeen) => {
    if (isSeen) {
      // After a jump, browsers may report the film as seen before they report it as near. Its address must be set by
      // then, since a new one would stop the film.
      fetchFilm();
      if (playsItself) play(cinema);
      return;
    }
    // A film that the visitor has stopped, or seen to its end, doesn't start again by itself.
    if (cinema.played.length > 0) playsItself &&= !cinema.paused;
    cinema.pause();
  });
}
