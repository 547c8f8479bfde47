import { expect, it } from "vitest";
import { findBikeTypes } from "./bikeTypes";

it("offers the bikes whose models can be loaded, with the road bike first", async () => {
  const answer = async (url: string): Promise<Response> => {
    if (url.includes("gravel")) throw new TypeError("offline");
    if (url.includes("cruiser")) return new Response("", { status: 404 });
    return new Response("", {
      headers: { "content-type": url.includes("beach") ? "text/html; charset=utf-8" : "model/gltf-binary" },
    });
  };
  expect(await findBikeTypes(answer)).toEqual(["road", "aero", "stadtrad", "mamachari"]);
});
