import type { Picture } from "../../tests/tools/pictures";

export default [
  { name: "start", address: "/app/", show: (page) => page.locator(".start-service.up").waitFor() },
  {
    name: "start-without-service", address: "/app/", languages: ["de"],
    prepare: (page) => page.route("**/api/status", (route) => route.abort()),
    show: (page) => page.locator(".start-service.down").waitFor(),
  },
] satisfies Picture[];
