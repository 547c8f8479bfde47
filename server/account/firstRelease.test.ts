import { mkdtemp } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, it, onTestFinished } from "vitest";
import { parseAccountUser } from "../../src/account/client/accountUser";
import { parseSessionReply } from "../../src/account/client/sessionReply";
import { accountCalls, goodPassword } from "../../tests/tools/accountCalls";
import { removeDatabase } from "../../tests/tools/removeDatabase";
import { startService } from "../../tests/tools/service";
import { openDatabase } from "../storage/database";
import { migrations } from "../storage/migrations";
import { hashPassword } from "./passwords";

it("serves accounts, apps and devices of the first release, which know nothing of what was added later", async () => {
  // All that the first release knew of a rider: don't add to it.
  const ada = { id: "7", email: "ada@tarnwell.test", name: "Ada", emailVerified: false, createdAt: 1 };
  const dataFolder = await mkdtemp(join(tmpdir(), "tarnwell-"));
  const database = openDatabase(join(dataFolder, "tarnwell.db"), migrations.slice(0, 2));
  database
    .prepare(
      "INSERT INTO accounts (id, email, name, password, language, createdAt, activeAt) VALUES (?, ?, ?, ?, 'de', 1, ?)",
    )
    .run(ada.id, ada.email, ada.name, await hashPassword(goodPassword), Date.now());
  database.close();
  const service = await startService({ dataFolder });
  onTestFinished(async () => {
    await service.close();
    removeDatabase(dataFolder);
  });
  const call = accountCalls(service.url);
  const { data } = await call("POST", "/login", { body: { email: ada.email, password: goodPassword } });
  const session = parseSessionReply(data, 0);
  expect(session?.me, "the account").toMatchObject(ada);
  expect(parseAccountUser(ada), "what a device remembers").toMatchObject(ada);
  expect(
    await call("PATCH", "/me", { token: session?.accessToken, body: { name: "Ben" } }),
    "what an app sends",
  ).toMatchObject({ status: 200, data: { name: "Ben" } });
});
