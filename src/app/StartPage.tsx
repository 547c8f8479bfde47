import { useEffect, useState } from "react";
import { translate, type TextKey } from "../i18n/translate";
import { askService, type ServiceStatus } from "./serviceStatus";
import "./startPage.css";

const statusTexts: Record<ServiceStatus, TextKey> = {
  asking: "Suche den lokalen Dienst ...",
  up: "Der lokale Dienst antwortet.",
  down: "Der lokale Dienst antwortet nicht.",
};
const askEveryMs = 2000;

export function StartPage() {
  const status = useServiceStatus();
  return (
    <main className="start">
      <h1>Tarnwell</h1>
      <p className={`start-service ${status}`} role="status">{translate(statusTexts[status])}</p>
      <Hills />
    </main>
  );
}

/** Asked again while the page is open, so that it stays true. */
function useServiceStatus(): ServiceStatus {
  const [status, setStatus] = useState<ServiceStatus>("asking");
  useEffect(() => {
    let open = true;
    let timer: ReturnType<typeof setTimeout>;
    const ask = async () => {
      const answer = await askService();
      if (!open) return;
      setStatus(answer);
      timer = setTimeout(() => void ask(), askEveryMs);
    };
    void ask();
    return () => { open = false; clearTimeout(timer); };
  }, []);
  return status;
}

/** Three ridges in the evening and the road that leads over them. */
function Hills() {
  return (
    <svg className="start-hills" viewBox="0 0 1600 600" preserveAspectRatio="xMidYMax slice" aria-hidden="true">
      <path className="far" d="M0 300 C150 210 260 170 390 230 S610 330 760 220 990 90 1140 190 1400 310 1600 200 V600 H0Z" />
      <path className="middle" d="M0 410 C190 330 330 300 520 370 S860 470 1040 370 1380 280 1600 380 V600 H0Z" />
      <path className="near" d="M0 500 C260 430 480 440 740 500 S1290 540 1600 450 V600 H0Z" />
      <path className="road" d="M700 600 C800 560 1010 560 960 520 S800 478 880 452 1020 424 985 402 L992 402 C1040 428 960 436 915 456 S1010 480 1050 520 980 572 960 600Z" />
    </svg>
  );
}
