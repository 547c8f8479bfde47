import type { SkyLook } from "./sky";

export const skies: Record<string, SkyLook> = {
  kloofendal_48d_partly_cloudy: {
    sun: { elevation: 38, azimuth: 210 }, haze: 1, horizon: 0xcfe2ec, sunlight: 0xfff0d8, cloudlight: 0xfff8ee, heaps: { cover: 0.26, baseKm: 1.5, heightKm: 0.9 }, veil: 0.3,
  },
  // The sun stands so that it lights the peaks ahead of the start.
  alpine_noon: {
    sun: { elevation: 42, azimuth: 210 }, haze: 0.6, horizon: 0xc9ddef, sunlight: 0xfff6e8, cloudlight: 0xfffaf4, heaps: { cover: 0.26, baseKm: 2.1, heightKm: 0.8 }, veil: 0.35,
  },
  farmland_noon: {
    sun: { elevation: 40, azimuth: 225 }, haze: 1.1, horizon: 0xd6e3ea, sunlight: 0xfff0d6, cloudlight: 0xfff8ee, heaps: { cover: 0.3, baseKm: 1.3, heightKm: 1.3 }, veil: 0.15,
  },
  kloofendal_misty_morning: {
    sun: { elevation: 22, azimuth: 240 }, haze: 4, mist: 0.6, horizon: 0xe6dccb, sunlight: 0xffeed8, cloudlight: 0xffe9cc,
    heaps: { cover: 0.2, baseKm: 1.3, heightKm: 0.9, perKm: 18, seed: "hills 4" }, veil: 0.5,
  },
  aristea_wreck: { sun: { elevation: 38, azimuth: 200 }, haze: 0.7, horizon: 0xd8ebf2, sunlight: 0xfff4e2, veil: 0.9 },
  belfast_sunset: {
    sun: { elevation: 12, azimuth: 250 }, haze: 2.2, horizon: 0xf0d6b4, sunlight: 0xffeedc, cloudlight: 0xffdfb8,
    heaps: { cover: 0.3, baseKm: 1.5, heightKm: 1.2, perKm: 24, seed: "vineyards 7" }, veil: 0.6,
  },
  syferfontein_18d_clear: { sun: { elevation: 38, azimuth: 160 }, haze: 1.4, horizon: 0xead7bd, sunlight: 0xfff0d8 },
  snow_field_2: { sun: { elevation: 18, azimuth: 170 }, haze: 1.1, mist: 0.4, horizon: 0xd0d9e3, sunlight: 0xfff0e0, veil: 0.8, sheet: 0.12 },
};
