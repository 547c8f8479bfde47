export { RideDetail } from "../../detail/RideDetail";
