import { StrictMode } from "react";
import { createRoot } from "react-dom/client";
import { currentLanguage } from "../i18n/translate";
import { StartPage } from "./StartPage";

document.documentElement.lang = currentLanguage();
createRoot(document.getElementById("root")!).render(<StrictMode><StartPage /></StrictMode>);
