export { soundSheet as sheet } from "../sound/soundSheet";
