export { type EventSpot, eventsNear, eventSpots, routeSpanContains } from "../../routes/eventSpots";
