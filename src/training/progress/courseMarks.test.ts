import { expect, it } from "vitest";
import { lapCourseKey, routeCatalog } from "../../world/routes/catalog";
import { routeOfRide } from "./courseMarks";

it.each(routeCatalog)("finds $id again, however it was ridden", (route) => {
  for (const laps of [1, 2, 12]) {
    const course = lapCourseKey(route, laps);
    expect([routeOfRide(course), routeOfRide(`${course}-kurz`)]).toEqual([route.id, route.id]);
  }
});
