import { entry } from "./catalogEntry";

/** Fields, rows, bales, machines and towers. */
export const farmProps = [
  entry("fa_field_wheat", "crop", 0.97, ["farmland", "hills"], {
    low: true,
    note: "Reifer Weizen, 20 × 20 m, mit einer Fahrgasse längs durch die Mitte.",
  }),
  entry("fa_field_rapeseed", "crop", 1.39, ["farmland", "hills", "lake"], {
    weight: 0.7,
    low: true,
    note: "Blühender Raps, 20 × 20 m, mit einer Fahrgasse.",
  }),
  entry("fa_field_corn", "crop", 2.83, ["farmland", "hills"], { low: true, note: "Mais, 20 × 20 m, 25 Reihen längs." }),
  entry("fa_field_sunflower", "crop", 2.16, ["farmland", "vineyard"], {
    weight: 0.5,
    low: true,
    note: "Sonnenblumen, 16 × 16 m, Reihen längs, die Köpfe schauen nach +x. Das Programm zeichnet in jedes Dreieck von „leaves_korb“ einen Kopf, von „leaves_koerbe“ drei und von „leaves_blatt“ drei Blätter.",
  }),
  entry("fa_field_lavender", "crop", 0.68, ["vineyard", "coast"], {
    weight: 0.6,
    low: true,
    note: "Lavendel, 18 × 18 m, 12 Reihen längs auf hellem Boden.",
  }),
  entry("fa_vine_row", "crop", 2.06, ["vineyard", "hills"], {
    low: true,
    note: "Eine Rebzeile, 12 m längs, mit Pfählen, Draht und Trauben.",
  }),
  entry("fa_vineyard_block", "crop", 2.06, ["vineyard"], {
    weight: 1.5,
    lowName: "fa_vine_row_low",
    note: "Rebzeilen, 12 × 12 m: 6 Reihen längs im Abstand von 2 m, lückenlos aneinanderzulegen.",
  }),
  entry("fa_orchard_row", "crop", 3.16, ["farmland", "hills", "lake", "vineyard"], {
    note: "Fünf Obstbäume an Pfählen, 17,5 m längs.",
  }),
  entry("fa_orchard_row_bloom", "crop", 3.16, ["farmland", "hills", "lake", "vineyard"], {
    weight: 0.5,
    note: "Fünf blühende Obstbäume an Pfählen, 17,5 m längs.",
  }),
  entry("fa_bale_round", "prop", 1.54, ["farmland", "hills", "coast", "lake", "vineyard"]),
  entry("fa_bale_wrapped", "prop", 1.54, ["farmland", "hills", "coast", "lake", "alpine"], { weight: 0.6 }),
  entry("fa_bale_square", "prop", 0.92, ["farmland", "hills"], { weight: 0.6 }),
  entry("fa_bale_stack", "prop", 2.72, ["farmland", "hills"], { weight: 0.4 }),
  entry("fa_bale_round_group", "prop", 2.87, ["farmland", "hills", "coast", "lake"], { weight: 0.5 }),
  entry("fa_tractor", "vehicle", 2.6, ["farmland", "hills", "vineyard", "coast", "lake"], {
    weight: 0.5,
    note: "Fährt nach vorn, ohne Marke.",
  }),
  entry("fa_trailer", "vehicle", 1.63, ["farmland", "hills", "vineyard"], { weight: 0.4, note: "Deichsel vorn." }),
  entry("fa_trailer_hay", "vehicle", 2.55, ["farmland", "hills"], { weight: 0.4, note: "Deichsel vorn." }),
  entry("fa_grain_bin", "landmark", 8.67, ["farmland"], { weight: 0.6 }),
  entry("fa_grain_bins", "landmark", 16.85, ["farmland"], { weight: 0.3 }),
  entry("fa_silo_tower", "landmark", 20.53, ["farmland", "hills"], { weight: 0.4 }),
  entry("fa_water_tower", "landmark", 25.03, ["farmland", "hills", "coast"], { weight: 0.2 }),
  entry("fa_wind_turbine", "windmill", 150, ["farmland", "coast", "hills"], {
    note: "Windrad mit drei Flügeln. Der Rotor (Nabe und Flügel) ist das Material „rotor“ und dreht sich von vorn gesehen im Uhrzeigersinn; die Nabe liegt 0,647 der Höhe über dem Fuß und 0,033 davon vor der Mitte.",
  }),
  entry("fa_windmill_old", "windmill", 23.45, ["farmland", "coast", "lake", "hills"], {
    weight: 0.5,
    note: "Turmwindmühle mit Galerie. Das Flügelkreuz ist das Material „rotor“; die Nabe liegt 0,640 der Höhe über dem Fuß und 0,217 davon vor der Mitte.",
  }),
  entry("fa_greenhouse", "barn", 3.76, ["farmland", "vineyard", "coast"], {
    weight: 0.4,
    note: "Glashaus mit drei Schiffen, 12 × 16 m; das Material „glas“ darf durchscheinen.",
  }),
  entry("fa_polytunnel", "barn", 2.8, ["farmland", "vineyard", "coast"], {
    weight: 0.5,
    note: "Folientunnel, 5,6 × 18 m längs; das Material „folie“ darf durchscheinen.",
  }),
  entry("fa_beehives", "prop", 0.98, ["farmland", "hills", "vineyard", "lake", "alpine"], {
    weight: 0.4,
    note: "Fluglöcher vorn.",
  }),
  entry("fa_scarecrow", "prop", 2.24, ["farmland", "hills", "vineyard"], { weight: 0.3 }),
];
