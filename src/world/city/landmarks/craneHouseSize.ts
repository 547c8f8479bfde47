/**
 * Metres. The leg stands at the -x end, on a glazed ground floor; the arm on top of it is as long as the whole house.
 */
export const craneHouseSize = { halfX: 35.1, halfZ: 16.875, legX: -8.1, legFootM: 5, armFootM: 40.6, roofM: 60.2 };
