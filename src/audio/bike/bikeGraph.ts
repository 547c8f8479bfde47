import { GatedParam } from "../mixer/paramGate";
import type { SoundMixer } from "../mixer/soundMixer";
import { connected } from "../synth/voice";
import { BikeLayer } from "./bikeLayer";
import { bikeNoise } from "./bikeLoops";

/**
 * How far noise sways the pitch and the loudness of the tyres' hum. The numbers are large because a filter leaves only
 * a fortieth of the noise.
 */
const [humSwayCents, humSwellShare] = [2400, 14];
/**
 * How far slower noise varies the hum's pitch and the loudness of tyres and gravel from one stretch of road to the
 * next. Its filter leaves only an eightieth.
 */
const [stretchCents, stretchSwellShare, gravelSwellShare] = [9000, 14, 17];
/**
 * Gain of the gravel's even noise, and of the single stones, cracks and rattles that stand out on any road. On gravel,
 * the stones carry the rest of the loudness.
 */
const [gravelCarpet, stonesOverCarpet] = [0.42, 2.2];

/** Audio nodes of the rider's own bike, and those of their parameters that change during a ride. */
export interface BikeGraph {
  out: GainNode;
  send: GainNode;
  shots: GainNode;
  bed: GatedParam;
  bedDuck: AudioParam;
  bedVerb: GatedParam;
  /** Connected to `room`, the reverb, only in and right after tunnels. */
  echo: GainNode;
  room: AudioNode;
  noise: AudioBuffer;
  roll: BikeLayer;
  rollHz: GatedParam;
  grainIn: BiquadFilterNode;
  grainHz: GatedParam;
  hum: GatedParam;
  humHz: GatedParam;
  humCutHz: GatedParam;
  windIn: BiquadFilterNode;
  windHz: GatedParam;
  whistleIn: BiquadFilterNode;
  whistleHz: GatedParam;
  roughIn: BiquadFilterNode;
  gravelIn: GainNode;
  stonesIn: GainNode;
  bedIn: GainNode;
  chain: BikeLayer;
  chainHz: GatedParam;
  chainBandHz: GatedParam;
  scrape: BikeLayer;
  squeal: GatedParam;
  squealHz: AudioParam;
  /** Sources that play from the start to the end, whether they are heard or not. */
  steady: readonly AudioScheduledSourceNode[];
}

export function makeBikeGraph(mix: SoundMixer, random: () => number): BikeGraph {
  const { ctx } = mix;
  const gain = (value: number) => new GainNode(ctx, { gain: value });
  const filter = (type: BiquadFilterType, frequency: number, Q: number) =>
    new BiquadFilterNode(ctx, { type, frequency, Q });
  const noise = bikeNoise(ctx);

  const out = gain(0);
  out.connect(mix.input("fx"));
  const send = gain(1);
  send.connect(mix.verb);
  const shots = gain(1);
  shots.connect(out);
  const [bedIn, bedDuck, bedVerb] = [gain(0), gain(1), gain(0)];
  connected(bedIn, bedDuck, out);
  bedDuck.connect(bedVerb);
  const intoBed = (node: BiquadFilterNode) => {
    node.connect(bedIn);
    return node;
  };

  const tyres = gain(1);
  tyres.connect(bedIn);
  const [rollIn, grainIn, humCut] = [
    filter("bandpass", 400, 0.8),
    filter("lowpass", 3000, 0.5),
    filter("lowpass", 260, 0.7),
  ];
  for (const part of [rollIn, grainIn, humCut]) part.connect(tyres);
  const roughIn = intoBed(filter("highpass", 90, 0.7));
  const gravelIn = gain(gravelCarpet);
  gravelIn.connect(roughIn);
  const stonesIn = gain(stonesOverCarpet);
  stonesIn.connect(roughIn);
  const windIn = intoBed(filter("lowpass", 600, 0.5));
  const whistleIn = intoBed(filter("bandpass", 1600, 9));

  const hum = new OscillatorNode(ctx, { type: "sawtooth", frequency: 30 });
  const humGain = gain(0);
  // No road is so even that a tyre holds one note, or one strength.
  const texture = new AudioBufferSourceNode(ctx, { buffer: noise, loop: true });
  const unevenness = connected(texture, filter("lowpass", 12, 0));
  const humSwell = gain(1);
  unevenness.connect(gain(humSwayCents)).connect(hum.detune);
  unevenness.connect(gain(humSwellShare)).connect(humSwell.gain);
  // Every few metres the road is a little coarser or finer, gravel looser or firmer.
  const ground = new AudioBufferSourceNode(ctx, { buffer: noise, loop: true, playbackRate: 0.1 });
  const stretches = connected(ground, filter("lowpass", 0.5, 0));
  stretches.connect(gain(stretchCents)).connect(hum.detune);
  stretches.connect(gain(stretchSwellShare)).connect(tyres.gain);
  stretches.connect(gain(gravelSwellShare)).connect(gravelIn.gain);
  connected(hum, humGain, humSwell, humCut);

  const links = new OscillatorNode(ctx, { frequency: 70 });
  const chainIn = gain(0.6);
  connected(links, gain(0.4)).connect(chainIn.gain);
  const chainBand = intoBed(filter("bandpass", 2600, 1.8));
  chainIn.connect(chainBand);

  const squeal = new OscillatorNode(ctx, { frequency: 2100 });
  const squealGain = gain(0);
  connected(squeal, squealGain, intoBed(filter("lowpass", 3000, 0.7)));

  const steady = [hum, texture, ground, links, squeal];
  for (const source of steady) source.start();
  return {
    out,
    send,
    shots,
    noise,
    bedIn,
    grainIn,
    roughIn,
    gravelIn,
    stonesIn,
    windIn,
    whistleIn,
    steady,
    bed: new GatedParam(bedIn.gain),
    bedDuck: bedDuck.gain,
    bedVerb: new GatedParam(bedVerb.gain),
    echo: bedVerb,
    room: mix.verb,
    roll: new BikeLayer(noise, rollIn, random),
    rollHz: new GatedParam(rollIn.frequency),
    grainHz: new GatedParam(grainIn.frequency),
    hum: new GatedParam(humGain.gain),
    humHz: new GatedParam(hum.frequency),
    humCutHz: new GatedParam(humCut.frequency),
    windHz: new GatedParam(windIn.frequency),
    whistleHz: new GatedParam(whistleIn.frequency),
    chain: new BikeLayer(noise, chainIn, random),
    chainHz: new GatedParam(links.frequency),
    chainBandHz: new GatedParam(chainBand.frequency),
    scrape: new BikeLayer(noise, intoBed(filter("bandpass", 3000, 1.2)), random),
    squeal: new GatedParam(squealGain.gain),
    squealHz: squeal.frequency,
  };
}
