import type { Picture } from "../../../tests/tools/pictures";

export default ["loading", "failed"].flatMap((screen) =>
  (["dark", "light"] as const).map((theme): Picture => ({
    name: `late-${screen}-${theme}`,
    address: `/app/src/app/preview/?screen=${screen}&theme=${theme}`,
    show: (page) => page.locator(`.app.${screen}`).waitFor(),
  })),
);
