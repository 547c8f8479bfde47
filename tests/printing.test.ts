import { expect, it, onTestFinished } from "vitest";
import { accountCalls, newRider } from "./tools/accountCalls";
import { startProgram } from "./tools/program";

it("goes on when nobody takes what it prints any more", async () => {
  const program = await startProgram();
  onTestFinished(() => program.stop());
  program.stdout.destroy();
  const call = accountCalls(program.url);
  // Each of them gets a mail, which is printed.
  for (const name of ["ada", "ben", "cora"]) await newRider(call, `${name}@tarnwell.test`);
  expect((await call("GET", "/me")).status).toBe(401);
});
