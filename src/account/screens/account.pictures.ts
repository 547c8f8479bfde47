import type { Picture } from "../../../tests/tools/pictures";

export default (["dark", "light"] as const).flatMap((theme): Picture[] => {
  const address = `/app/src/account/screens/preview/index.html?theme=${theme}`;
  return [
    { name: `account-sign-in-${theme}`, address, show: (page) => page.locator("#sign-in-email").waitFor() },
    { name: `account-register-${theme}`, address: `${address}#registrieren`, show: (page) => page.locator("#sign-in-name").waitFor() },
  ];
});
