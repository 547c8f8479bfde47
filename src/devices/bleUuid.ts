/** The long form of a standard 16-bit Bluetooth number, as services and characteristics are asked for. */
export function bleUuid(number: number): string {
  return `0000${number.toString(16).padStart(4, "0")}-0000-1000-8000-00805f9b34fb`;
}
