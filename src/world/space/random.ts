export { cornerBits, hash3, mixBits, seededRandom, textHash } from "../../core/random";
