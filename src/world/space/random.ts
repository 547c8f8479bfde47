export { cornerBits, hash3, mixBits, seededRandom } from "../../core/random";
