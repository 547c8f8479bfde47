import type { Picture } from "../tests/tools/pictures";

export default [
  { name: "site", address: "/", languages: ["de"] },
  { name: "site-english", address: "/en/", languages: ["en"] },
] satisfies Picture[];
