/** Expands a standard 16-bit Bluetooth UUID to the long form by which services and characteristics are found. */
export function bleUuid(number: number): string {
  return `0000${number.toString(16).padStart(4, "0")}-0000-1000-8000-00805f9b34fb`;
}
