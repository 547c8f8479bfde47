/** Metres along x and z, and the height where no other table tells it. */
export type ModelBox = readonly [widthM: number, depthM: number, heightM?: number];

/**
 * How much room each model takes in the size in which it is placed. Whoever places things plans with it before there is a file, and every file is held to it.
 */
export const modelBoxes: Readonly<Record<string, ModelBox>> = {
  // Homes and inns. Up to 9.8 m they fit every plot of a village as they are.
  hs_fachwerk_giebel: [8.6, 9.6], hs_fachwerk_traufe: [9.6, 8.4], hs_chalet: [9.6, 9.4], hs_chalet_schnee: [9.7, 9.5], hs_strandhaus: [9, 8.2], hs_winzerhaus: [9.6, 8.6],
  hs_gasthaus: [11.5, 9.6], hs_almhuette: [8.4, 7.6], hs_almhuette_schnee: [8.5, 7.7], hs_fischerhuette: [6, 7.2], hs_bauernhaus: [12, 9.8], hs_hof: [15, 11.5],
  hs_bahnhof: [10, 7.6], hs_rathaus: [10, 9],
  house_a: [7.6, 6.8], house_b: [8.4, 7.6], house_c: [8.8, 8.2], house_suburb_a: [9.4, 8], house_suburb_b: [9.2, 8.4], house_suburb_c: [9.6, 8.8],
  houses_timber: [8.8, 7.8], shop_small: [9.4, 7.4], cottage: [8.8, 7.2], cabin: [7.2, 6.4], beach_hut: [4.2, 4.6], beach_shack: [5.6, 4.8], nb_chalet: [11, 10],
  // Churches, barns and huts.
  hs_dorfkirche: [10.5, 21], hs_kirche_zwiebel: [10, 19], hs_kapelle: [6.2, 9.4], hs_kapelle_schnee: [6.3, 9.5], church: [7.6, 15],
  hs_scheune_rot: [11.5, 14], hs_scheune_holz: [10, 13], hs_stall: [10, 15], barn: [10, 13], barn_small: [7.6, 9.4], barn_open: [9.6, 7], silo_house: [9.6, 9],
  chicken_coop: [2.6, 2], nb_heustadel: [4.6, 4.2], nb_huetten: [9, 5.5], nb_unterstand: [4.6, 3.2], nb_fischerhuette: [3.8, 4.2], nb_huehnerstall: [2.4, 2],
  nb_strandpavillon: [4.4, 4.4], na_schutzhuette: [4.6, 3.6], na_schutzhuette_schnee: [4.7, 3.7], na_weinberghaus: [3.2, 3.2], na_bootsschuppen: [5, 7.5],
  na_schaeferwagen: [2.4, 4.8], na_seepavillon: [7, 7], fa_greenhouse: [12, 16], fa_polytunnel: [5.6, 18], pr_bus_stop: [4, 1.8], pr_gazebo: [4.6, 4.6],
  pr_tent_canopy: [3, 3], pr_grandstand: [10.6, 5], pr_arch_finish: [10.4, 1.2],
  // Towers. A rotor turns within its model's height and width.
  tower_stone: [7.5, 7.5], castle_keep: [17, 15], lighthouse: [6.5, 6.5], pr_lighthouse: [6, 6], fa_wind_turbine: [92, 14], fa_windmill_old: [17, 13],
  windmill_a: [9.5, 6.5], nb_windpumpe: [3.2, 2.8], fa_grain_bin: [6.5, 6.8], fa_grain_bins: [22, 9], fa_silo_tower: [6, 6.4], fa_water_tower: [9.5, 9.5], silo: [4, 4],
  nb_silo_rot: [4.4, 4.4], nb_wasserturm: [4, 4], power_pylon: [15, 5], na_hochsitz: [2, 3],
  // Fences and walls, one piece along x.
  fence_a: [2.4, 0.2], fence_b: [2.4, 0.2], fence_picket: [1.8, 0.15, 1.05], fence_rail: [2.6, 0.2, 1.15], stone_wall: [1.8, 0.5, 0.95], stone_wall_low: [2.4, 0.5],
  pr_fence_split: [3, 0.25], pr_fence_wattle: [2.4, 0.2], pr_fence_wire: [3.5, 0.15], pr_guardrail: [4, 0.35], pr_barrier_crowd: [2.3, 0.6], pr_barrier_stripe: [1.6, 0.6],
  nb_zaun_balken: [2.6, 0.2], nb_zaun_latten: [2.4, 0.2], nb_zaun_kurz: [1.8, 0.2], nb_zaun_ranch: [2.8, 0.2], nb_zaun_brett: [2.6, 0.2], nb_zaun_weit: [3.2, 0.2],
  hedge: [1.8, 0.7], pl_hedge_box: [2.4, 0.7], pl_hedge_wild: [3.2, 1.2],
  // Streets and squares. An arm of a lamp reaches out to +z.
  street_light: [0.4, 1.5], street_lamp_b: [0.45, 0.45], lantern_post: [0.45, 0.45], pr_lamp_classic: [0.5, 0.5], pr_lamp_modern: [0.4, 1.9],
  bench: [1.8, 0.7], bench_wood: [1.6, 0.45], pr_bench_park: [1.8, 0.7], nb_bank_lehne: [1.8, 0.7], nb_bank_einfach: [1.7, 0.45], na_bank_bemalt: [1.7, 0.7],
  na_bank_schnee: [1.7, 0.7], picnic_table: [1.8, 1.6], pr_picnic_table: [1.8, 1.6], na_picknick: [1.8, 1.6],
  signpost_wood: [1.1, 0.3], pr_signpost: [1.2, 0.3], nb_wegweiser_a: [1.1, 0.3], nb_wegweiser_b: [1.1, 0.4], pr_km_stone: [0.3, 0.25], pr_mailbox: [0.35, 0.55],
  mailbox: [0.3, 0.55], pr_bin: [0.5, 0.5], pr_bike_rack: [2, 0.8], pr_flag_pole: [1.7, 0.35], pr_flag_feather: [0.95, 0.5], na_schneestange: [0.12, 0.12],
  nb_gipfelkreuz: [1.9, 0.5], na_wegkreuz: [1.3, 0.6], na_bildstock: [0.9, 0.8], fountain: [3.6, 3.6], pr_fountain: [3.8, 3.8], well: [2.2, 2.2],
  nb_ziehbrunnen: [2, 2], nb_brunnentrog: [2.8, 1.2], market_stall: [3, 2.4],
  // Yards, fields and woods.
  hay_sheaf: [1.1, 1.1], nb_garbe: [0.9, 0.9], nb_heuhaufen: [3.6, 3.6], pr_hay_round: [1.3, 1.43], pr_hay_wrapped: [1.3, 1.43], pr_hay_square: [2.4, 1.1],
  fa_bale_round: [1.3, 1.54], fa_bale_wrapped: [1.3, 1.54], fa_bale_square: [2.3, 1.1], fa_bale_stack: [3.6, 2.4], fa_bale_round_group: [4.2, 3], pumpkin: [0.6, 0.6],
  nb_kuerbis: [0.6, 0.6], fa_scarecrow: [1.6, 0.5], nb_vogelscheuche: [1.5, 0.5], fa_beehives: [2.6, 0.7], na_futterkrippe: [2.6, 1.8], nb_fass: [0.75, 0.75],
  nb_kiste: [0.8, 0.8], nb_kiste_gross: [1.3, 1.1], na_weinfass: [0.7, 0.7], na_weinfass_liegend: [0.8, 1], na_weinfass_bank: [1.9, 0.8], na_riesenfass: [9, 6.6],
  na_kelter: [1.5, 1.5], na_traubenkisten: [1.3, 0.9], na_rebpfaehle: [2, 0.9], wood_log: [3, 0.55], log_pile: [2.4, 1.2], nb_holzstoss: [2.6, 1],
  nb_baumstaemme: [4, 1.9], na_polter: [4, 3.4], na_polter_schnee: [4, 3.4], na_brennholz: [2.8, 1], na_brennholz_schnee: [2.8, 1], na_feuerstelle: [1.5, 1.5],
  na_schneemann: [1.2, 0.9], na_schneemann_b: [1.1, 0.8], na_schlitten: [0.45, 1.1], na_schlitten_lang: [0.5, 1.6], na_schneehaufen: [1.8, 1.4],
  nb_rinderschaedel: [0.7, 0.5], na_christbaum: [4.6, 4.6], tree_stump: [1.3, 1.3], na_baumstumpf_a: [1.4, 1.4], na_baumstumpf_b: [1.2, 1.2], na_baumstumpf_schnee: [1.4, 1.4],
  na_totholz: [4.4, 1.9], na_totholz_schnee: [4.4, 1.9], fa_orchard_row: [2.6, 16.9], fa_orchard_row_bloom: [2.6, 16.7],
  // Vehicles drive towards +z; rails lie along x.
  fa_tractor: [2.1, 3.8], fa_trailer: [2.2, 5], fa_trailer_hay: [2.2, 5], nb_traktor: [2.1, 3.8], nb_leiterwagen: [1.9, 4.2], nb_leiterwagen_b: [2, 4.4],
  nb_karren_kaputt: [1.7, 2.8], nb_handkarren: [1.5, 2.6], nb_schubkarre: [0.75, 1.6], nb_pickup: [2, 5.2], nb_pickup_alt: [1.95, 4.9], nb_lok: [2.8, 9],
  nb_kohlewagen: [2.6, 5.4], nb_wagen: [2.6, 8], nb_gleis: [26, 5], nb_ballon_bunt: [16, 16], nb_ballon_streifen: [15.5, 15.5], na_handkarren: [0.9, 1.9],
  // Boats have their bow at +z.
  sailboat: [1.7, 4.4], pr_sailboat: [2.6, 7.5], pr_rowboat: [1.4, 3.6], pr_fishing_boat: [2.8, 8], fishing_boat: [1.9, 5.2], nb_segelboot: [2.3, 6.4],
  nb_ruderboot_a: [1.4, 3.6], nb_ruderboot_b: [1.5, 3.9], nb_boot_holz: [1.8, 5], nb_motorboot: [2.4, 6.4], nb_fischkutter: [3, 8.6], nb_kanu: [0.9, 4.8],
  nb_kajak: [0.7, 4.2], nb_wrack: [7, 22], na_kanu: [0.9, 4.8], na_kanu_ufer: [1.6, 4.8],
  // What stands or floats at the water's edge.
  pier_long: [4, 30, 8], pr_jetty: [2, 10], pr_buoy: [1.3, 1.3], pr_buoy_ball: [0.8, 0.8], na_badeinsel: [3.4, 3.4], na_rettungsring: [0.85, 0.3], nb_anker: [1.1, 0.5],
  nb_tau: [0.7, 0.7], nb_fischeimer: [0.4, 0.4], nb_schirm_rot: [2.4, 2.4], nb_schirm_blau: [2.4, 2.4], nb_schirm_liegen: [3, 2.6], nb_liege: [0.7, 1.9],
  nb_sandburg: [1.4, 1.3],
  // Animals look to +z.
  an_cow: [0.8, 2.5], an_cow_black: [0.8, 2.4], an_cow_cream: [0.8, 2.5], an_cow_spotted: [0.8, 2.4], an_bull: [0.95, 2.7], an_horse: [0.65, 2.5], an_horse_white: [0.65, 2.5],
  an_horse_black: [0.65, 2.5], an_donkey: [0.5, 1.8], an_alpaca: [0.5, 1.5], an_sheep: [0.55, 1.4], an_sheep_black: [0.55, 1.4], an_goat: [0.4, 1.3], an_pig: [0.5, 1.6],
  an_chicken: [0.2, 0.4], an_chicken_brown: [0.2, 0.4], an_deer: [0.35, 1.2], an_stag: [0.9, 2.2], an_reindeer: [0.85, 1.9], an_boar: [0.45, 1.5], an_fox: [0.25, 1.2],
  an_rabbit: [0.15, 0.4], an_ibex: [0.5, 1.4], an_marmot: [0.25, 0.4], an_duck: [0.2, 0.5], an_duck_f: [0.2, 0.5], an_swan: [0.5, 1.3], an_seal: [0.7, 1.6],
  an_eagle: [2, 0.9], an_buzzard: [1.25, 0.55], an_gull: [1.4, 0.5], cow: [0.8, 2.5], sheep: [0.65, 1.45], horse: [0.65, 2.5], nb_hofgefluegel: [0.35, 0.75],
  // People beside the road, and their table.
  pp_fan_clap_f: [0.5, 0.55], pp_fan_clap_m: [0.55, 0.6], pp_fan_wave_f: [0.75, 0.4], pp_fan_wave_m: [0.8, 0.45], pp_fan_flag_f: [1, 0.6], pp_fan_flag_m: [1, 0.6],
  pp_fan_cheer_m: [0.8, 0.45], pp_fan_stand_f: [0.5, 0.4], pp_walker_f: [0.5, 0.7], pp_walker_m: [0.55, 0.75], pp_walker_senior: [0.6, 0.7], pp_jogger_f: [0.5, 1],
  pp_jogger_m: [0.55, 1.05], pp_dogwalker_f: [0.9, 1.7], pp_dogwalker_m: [0.9, 1.7], pp_child_wave: [0.55, 0.3], pp_child_cheer: [0.55, 0.35], pp_cafe_guest_f: [0.55, 0.85],
  pp_cafe_guest_m: [0.6, 0.9], pp_cafe_table: [0.75, 0.75], pp_marshal_flag: [0.9, 0.6], pp_marshal_sign: [0.6, 0.5], pp_photographer: [0.6, 0.6], pp_photographer_kneel: [0.6, 0.85],
  // Rocks and what grows.
  nb_felsnadel: [4, 3.6], nb_felsspitzen: [10, 6], nb_felsformation: [15, 9], nb_fels_ueberhang: [5.2, 4], nb_fels_rot_gruppe: [2.8, 2.2], nb_klippe_rot: [22, 9],
  nb_wuestenbrocken: [1.7, 1.4], nb_wuestenstein: [0.8, 0.7], nb_geroell: [2.6, 2.2], rock_red_tall: [5.8, 5.4], rock_red_c: [3.2, 2.8], rock_formation: [20, 15],
  nb_treibholz_a: [2.6, 1.1], nb_treibholz_b: [1.9, 1.3], nb_aeste: [1.7, 1.5], nb_steppenroller: [0.8, 0.8], nb_duenengras_a: [2.4, 2.4], nb_duenengras_b: [2, 1.9],
  nb_saguaro: [2.6, 1.6], nb_kaktus_saeule: [0.5, 0.4], nb_kaktus_arm: [1.3, 0.5], nb_kaktus_bluete: [0.8, 0.7], nb_kugelkaktus: [1.3, 1], nb_orgelkaktus: [1.2, 1],
  nb_opuntie_b: [0.7, 1], nb_josuabaum_a: [4, 2.6], nb_josuabaum_b: [1.7, 2.8], nb_yucca: [2.5, 2.4], nb_yucca_b: [1.5, 1.5], nb_aloe: [1, 0.8], nb_sukkulente: [0.8, 0.8],
};

const boxes = new Map(Object.entries(modelBoxes));

/** Undefined for what nobody places. */
export function modelBox(name: string): ModelBox | undefined {
  return boxes.get(name);
}
