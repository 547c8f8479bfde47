import { scryptSync } from "node:crypto";
import { expect, it } from "vitest";
import { fitsPassword, hashPassword } from "./passwords";

it("fits the same password only, however its letters were typed", async () => {
  const [stored, again] = await Promise.all(["zwölf Kurbeln", "zwölf Kurbeln"].map(hashPassword));
  expect(stored).toMatch(/^scrypt 15 8 3 \S{22} \S{43}$/);
  expect(again).not.toBe(stored);
  expect(
    await Promise.all(["zwo\u0308lf Kurbeln", "zwölf kurbeln", ""].map((password) => fitsPassword(password, stored))),
  ).toEqual([true, false, false]);
  expect(await fitsPassword("zwölf Kurbeln")).toBe(false);
});

it("still reads what was stored with other costs", async () => {
  const key = scryptSync("password", "salt", 32, { N: 16, r: 1, p: 1 }).toString("base64url");
  expect(await fitsPassword("password", `scrypt 4 1 1 ${Buffer.from("salt").toString("base64url")} ${key}`)).toBe(true);
});
