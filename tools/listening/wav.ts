/** 16 bits per sample, which any player opens. */
export function wav(channels: readonly Float32Array[], rate: number): Buffer {
  const frames = channels[0].length;
  const frameBytes = 2 * channels.length;
  const file = Buffer.alloc(44 + frames * frameBytes);
  file.write("RIFF", 0);
  file.writeUInt32LE(36 + frames * frameBytes, 4);
  file.write("WAVEfmt ", 8);
  file.writeUInt32LE(16, 16);
  file.writeUInt16LE(1, 20);
  file.writeUInt16LE(channels.length, 22);
  file.writeUInt32LE(rate, 24);
  file.writeUInt32LE(rate * frameBytes, 28);
  file.writeUInt16LE(frameBytes, 32);
  file.writeUInt16LE(16, 34);
  file.write("data", 36);
  file.writeUInt32LE(frames * frameBytes, 40);
  for (let i = 0; i < frames; i++) {
    channels.forEach((channel, c) =>
      file.writeInt16LE(Math.round(32_767 * Math.min(1, Math.max(-1, channel[i]))), 44 + i * frameBytes + 2 * c),
    );
  }
  return file;
}
