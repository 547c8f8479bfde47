import { entry } from "./catalogEntry";

/** What stands beside roads, in villages, at races and on the water. */
export const roadProps = [
  entry("pr_fence_split", "fence", 1.25, ["lake", "hills", "alpine", "farmland", "winter"], {
    note: "3 m quer, Pfosten nur am linken Ende.",
  }),
  entry("pr_fence_wattle", "fence", 1.05, ["farmland", "hills", "vineyard", "lake"], { note: "2,4 m quer." }),
  entry("pr_fence_wire", "fence", 1.17, ["farmland", "hills", "alpine", "winter", "coast", "canyon"], {
    note: "3,5 m quer: links ein runder Pfosten, zwei Drähte, ein weißes Band.",
  }),
  entry("pr_guardrail", "fence", 0.76, "all", { note: "4 m quer, Pfosten alle 2 m, die Fahrbahn liegt vorn." }),
  entry("pr_bench_park", "bench", 0.87, "all", { note: "1,8 m quer." }),
  entry("pr_picnic_table", "bench", 0.76, "all", { note: "1,8 m quer." }),
  entry("pr_lamp_classic", "lamp", 4.2, ["lake", "hills", "coast", "vineyard", "winter", "farmland"], {
    note: "Laternenpfahl ohne Arm; der gläserne Kopf ist das Material „lamp_glow“.",
  }),
  entry("pr_lamp_modern", "lamp", 6.56, "all", {
    note: "Straßenlampe mit einem Arm von 1,6 m nach vorn; die Leuchtfläche ist das Material „lamp_glow“.",
  }),
  entry("pr_signpost", "prop", 2.72, "all"),
  entry("pr_km_stone", "prop", 0.74, "all", { note: "Weiß mit rotem Kopf, das Feld für die Zahl bleibt leer." }),
  entry("pr_barrier_crowd", "prop", 1.1, "all", { note: "2,3 m quer." }),
  entry("pr_barrier_stripe", "prop", 1.01, "all", { note: "1,6 m quer auf zwei Böcken." }),
  entry("pr_flag_pole", "prop", 7.13, "all", {
    note: "Fahnenmast; die Fahne weht nach +x und ist das Material „fahne“, das sich färben lässt.",
  }),
  entry("pr_flag_feather", "prop", 3.62, "all", { note: "Orange Strandfahne für Start und Ziel." }),
  entry("pr_arch_finish", "landmark", 5.32, "all", {
    weight: 0.3,
    note: "Traversenbogen mit blau kariertem Band, 9 m lichte Weite quer; die Straße führt längs hindurch.",
  }),
  entry("pr_grandstand", "landmark", 4.45, "all", {
    weight: 0.3,
    note: "5 Reihen mit 90 Plätzen und Dach, 10,6 m quer, Blick nach vorn.",
  }),
  entry("pr_tent_canopy", "prop", 2.9, "all", { note: "Faltzelt, 3 × 3 m." }),
  entry("pr_gazebo", "landmark", 4.2, ["lake", "hills", "coast", "vineyard", "farmland"], {
    weight: 0.4,
    note: "Eingang und Stufe vorn.",
  }),
  entry("pr_fountain", "prop", 2.2, ["lake", "hills", "coast", "vineyard", "farmland"], { weight: 0.5 }),
  entry("pr_bin", "prop", 0.97, "all"),
  entry("pr_bike_rack", "prop", 0.99, "all", { note: "Drei Bügel auf 2 m quer." }),
  entry("pr_hay_round", "crop", 1.43, ["farmland", "hills", "alpine", "vineyard"]),
  entry("pr_hay_wrapped", "crop", 1.43, ["farmland", "hills", "alpine", "lake"]),
  entry("pr_hay_square", "crop", 0.91, ["farmland", "hills", "vineyard", "canyon"], { note: "2,4 m quer." }),
  entry("pr_mailbox", "prop", 1.31, ["farmland", "hills", "alpine", "winter", "lake", "canyon"], {
    note: "Klappe und rotes Fähnchen, keine Schrift.",
  }),
  entry("pr_bus_stop", "prop", 2.88, "all", {
    weight: 0.5,
    note: "Gläserner Unterstand, 4 m quer, vorn offen, mit leerem Haltestellenschild.",
  }),
  entry("pr_jetty", "prop", 1.9, ["lake", "coast", "alpine"], {
    note: "Holzsteg, 10 m längs; der Belag liegt 1,6 m über dem Fuß der Pfähle.",
  }),
  entry("pr_rowboat", "boat", 0.69, ["lake", "coast", "alpine"], {
    note: "Ruderboot, 3,6 m, Bug nach vorn; schwimmt 0,17 m tief.",
  }),
  entry("pr_sailboat", "boat", 10.5, ["lake", "coast"], {
    note: "Segelboot mit Kajüte, 7,5 m, Bug nach vorn; schwimmt 0,4 m tief.",
  }),
  entry("pr_fishing_boat", "boat", 5.96, ["coast", "lake"], {
    note: "Fischerboot mit Steuerhaus, 8 m, Bug nach vorn; schwimmt 0,45 m tief.",
  }),
  entry("pr_buoy", "boat", 2.55, ["coast", "lake"], {
    weight: 0.5,
    note: "Rote Fahrwassertonne mit Licht (Material „lamp_glow“); schwimmt 0,35 m tief.",
  }),
  entry("pr_buoy_ball", "boat", 1.3, ["coast", "lake"], {
    weight: 0.5,
    note: "Orange Boje mit Fähnchen; schwimmt 0,2 m tief.",
  }),
  entry("pr_lighthouse", "landmark", 16.6, ["coast"], {
    weight: 0.5,
    note: "Rot und weiß, Galerie, Tür vorn; die Laterne ist das Material „lamp_glow“.",
  }),
];
