import { startPreviewSite } from "./previewSite";
const site = await startPreviewSite(["/app/src/world/view/preview/index.html"]);
console.log(`URL ${site.url}/app/src/world/view/preview/index.html`);
