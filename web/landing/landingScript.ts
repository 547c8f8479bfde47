import { installAccountDialog } from "./accountDialog";
import { installFilms } from "./films";
import { installHeader } from "./header";
import { countUp, reveal } from "./reveal";
import { installCarousel, installTabs } from "./steps";

// The page is whole without any of this: each part only adds to elements that are there.
const isCalm = matchMedia("(prefers-reduced-motion: reduce)").matches;
installHeader();
installTabs();
installCarousel(isCalm);
installAccountDialog();
reveal(isCalm);
if (!isCalm) countUp();
installFilms(isCalm);
