import type { SoundKit, SoundPart } from "../../src/audio/ride/soundKit";
import { tyreGrainBuffer } from "../../src/audio/synth/roadLoops";
import type { WorldLayout } from "../../src/world/records";

/** Everything that sounds in a ride, by name: a recording plays them together and each alone. */
export const sources: Readonly<Record<string, (kit: SoundKit, layout: WorldLayout) => SoundPart>> = {
  tyres({ mix }) {
    const buffer = mix.ctx.createBuffer(1, 50_400, 24_000);
    buffer.copyToChannel(new Float32Array(tyreGrainBuffer(24_000, 2.1, 16)), 0);
    const loop = new AudioBufferSourceNode(mix.ctx, { buffer, loop: true });
    const gain = new GainNode(mix.ctx, { gain: 0 });
    loop.connect(gain).connect(mix.input("fx"));
    loop.start();
    return {
      frame: ({ speedMs }) => { gain.gain.setTargetAtTime(Math.min(1, speedMs / 14) * 0.36, mix.now, 0.1); },
      dispose: () => loop.stop(),
    };
  },
};
