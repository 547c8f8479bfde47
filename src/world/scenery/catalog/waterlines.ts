/** Share of a floating model's height that lies below the water. */
export const boatWaterline: Readonly<Record<string, number>> = {
  pr_rowboat: 0.17 / 0.69,
  pr_sailboat: 0.4 / 10.5,
  pr_fishing_boat: 0.45 / 5.96,
  pr_buoy: 0.35 / 2.55,
  pr_buoy_ball: 0.2 / 1.3,
  sailboat: 0.06,
  na_kanu: 0.211,
  na_badeinsel: 0.197,
  nb_ruderboot_a: 0.28,
  nb_ruderboot_b: 0.25,
  nb_boot_holz: 0.22,
  nb_segelboot: 0.05,
  nb_fischkutter: 0.1,
  nb_motorboot: 0.14,
};
const usual = 0.12;

export function waterlineOf(name: string): number {
  return Object.hasOwn(boatWaterline, name) ? boatWaterline[name] : usual;
}
