import { expect, it, onTestFinished } from "vitest";
import { version } from "../package.json";
import { startService } from "../tests/tools/service";

it("says that it is there, and answers for all of its addresses", async () => {
  const service = await startService();
  onTestFinished(service.close);
  const status = await fetch(`${service.url}/api/status`);
  expect([status.status, await status.json()]).toEqual([200, { ok: true, name: "Tarnwell", version }]);
  for (const path of ["/konto/v1/nothing", "/api/nothing", "/strava/nothing"]) {
    const reply = await fetch(service.url + path);
    expect([reply.status, await reply.json()]).toEqual([404, { error: "not_found" }]);
  }
  expect(await (await fetch(`${service.url}/impressum`)).text()).toBe("");
});

it("lets links to the site open in the Android app that carries our signature, and in no other", async () => {
  const certificate = Array(32).fill("AB").join(":");
  const services = await Promise.all([startService(), startService({ androidCertificates: [certificate] })]);
  onTestFinished(async () => {
    await Promise.all(services.map((service) => service.close()));
  });
  const [nobody, ours] = await Promise.all(
    services.map(async ({ url }) => (await fetch(`${url}/.well-known/assetlinks.json`)).json() as Promise<unknown>),
  );
  expect(nobody).toEqual([]);
  expect(ours).toEqual([
    {
      relation: ["delegate_permission/common.handle_all_urls"],
      target: { namespace: "android_app", package_name: "app.tarnwell", sha256_cert_fingerprints: [certificate] },
    },
  ]);
});
