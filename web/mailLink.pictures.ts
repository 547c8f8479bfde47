import type { Picture } from "../tests/tools/pictures";

const press =
  (name: string): Picture["show"] =>
  async (page) => {
    await page.getByRole("button", { name }).click();
  };

export default [
  { name: "mail-link-confirm", address: "/bestaetigen#unknown-token", languages: ["de"] },
  {
    name: "mail-link-password",
    address: "/passwort#unknown-token",
    languages: ["de"],
    show: press("Passwort speichern"),
  },
  { name: "mail-link-gone", address: "/en/confirm#unknown-token", languages: ["en"], show: press("Confirm") },
] satisfies Picture[];
