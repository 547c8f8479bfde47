import { soundContract } from "../sound/soundContract";

export const contract = soundContract(["so_amb_"], "so_amb_night");
