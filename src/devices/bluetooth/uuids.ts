import { bleUuid } from "../bleUuid";

/** Fitness Machine Service (FTMS), the standard that smart trainers of all makers follow. */
export const ftmsUuids = {
  service: bleUuid(0x1826),
  feature: bleUuid(0x2acc),
  indoorBikeData: bleUuid(0x2ad2),
  trainingStatus: bleUuid(0x2ad3),
  supportedResistanceRange: bleUuid(0x2ad6),
  supportedPowerRange: bleUuid(0x2ad8),
  controlPoint: bleUuid(0x2ad9),
  machineStatus: bleUuid(0x2ada),
};
export const heartRateUuids = { service: bleUuid(0x180d), measurement: bleUuid(0x2a37) };
export const batteryUuids = { service: bleUuid(0x180f), level: bleUuid(0x2a19) };
export const deviceInfoUuids = {
  service: bleUuid(0x180a),
  manufacturer: bleUuid(0x2a29),
  model: bleUuid(0x2a24),
  firmware: bleUuid(0x2a26),
};
export const cyclingPowerUuids = { service: bleUuid(0x1818), measurement: bleUuid(0x2a63) };
/** Speed and cadence sensors. */
export const cscUuids = { service: bleUuid(0x1816), measurement: bleUuid(0x2a5b) };
