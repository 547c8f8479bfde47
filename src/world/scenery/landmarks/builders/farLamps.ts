import type { LampBuilder } from "../kit/lampLight";

/** What simple models show the light of. */
const farReachM = 4;

/** For simple models: lets small lamps shine wider and fainter, so that their walls are lit from afar. Otherwise their light would snap on before a rider who comes closer. */
export function spreadLamps({ lamps }: LampBuilder): void {
  for (const lamp of lamps) {
    if (lamp.reachM >= farReachM) continue;
    lamp.brightness *= lamp.reachM / farReachM;
    lamp.reachM = farReachM;
  }
}
