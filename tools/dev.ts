// Serves everything from the sources: npm run dev
import { readSettings } from "../server/settings";
import { startDevelopment } from "./development";

const { url } = await startDevelopment(readSettings(process.env));
console.log(
  `Tarnwell, following every change: ${url}/app/\nAny route, to move along: ${url}/app/src/world/view/preview/index.html`,
);
