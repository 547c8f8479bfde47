export type Stereo = readonly [left: Float32Array, right: Float32Array];

/** Sound that runs in a circle: what rings on beyond its end is heard at its start. */
export class Track {
  readonly channels: Stereo;

  constructor(readonly length: number) {
    this.channels = [new Float32Array(length), new Float32Array(length)];
  }

  /** Adds a sound; `pan` runs from −1, left, to 1. */
  add(startSample: number, sound: Float32Array, gain: number, pan = 0): void {
    const turn = ((pan + 1) * Math.PI) / 4;
    const [left, right] = this.channels;
    const [toLeft, toRight] = [Math.cos(turn) * gain, Math.sin(turn) * gain];
    let at = ((Math.round(startSample) % this.length) + this.length) % this.length;
    for (let i = 0; i < sound.length; i++) {
      left[at] += sound[i] * toLeft;
      right[at] += sound[i] * toRight;
      if (++at === this.length) at = 0;
    }
  }

  /** Adds another track of the same length. */
  mix(other: Track, gain = 1): void {
    this.channels.forEach((channel, side) => {
      const added = other.channels[side];
      for (let i = 0; i < channel.length; i++) channel[i] += added[i] * gain;
    });
  }
}
