/** Who runs this installation, as the law wants it named. */
const settings = {
  operator: "TARNWELL_OPERATOR_NAME",
  represented: "TARNWELL_OPERATOR_REPRESENTED_BY",
  address: "TARNWELL_OPERATOR_ADDRESS",
  email: "TARNWELL_OPERATOR_EMAIL",
  phone: "TARNWELL_OPERATOR_PHONE",
  register: "TARNWELL_OPERATOR_REGISTER",
  vat: "TARNWELL_OPERATOR_VAT_ID",
  authority: "TARNWELL_OPERATOR_AUTHORITY",
} as const;

export type Operator = Readonly<Partial<Record<keyof typeof settings, string>>>;

/**
 * Reads who runs this installation. Nobody can be reached by half of it, so name, address and e-mail are needed as soon
 * as anything is set.
 */
export function readOperator(env: Readonly<Record<string, string | undefined>>): Operator {
  const told = Object.fromEntries(
    Object.entries(settings)
      .map(([name, setting]) => [name, env[setting]?.trim()])
      .filter(([, text]) => text),
  ) as Operator;
  const missing = (["operator", "address", "email"] as const).filter((name) => !told[name]);
  if (Object.keys(told).length > 0 && missing.length > 0) {
    throw new Error(`The legal notice also needs ${missing.map((name) => settings[name]).join(" and ")}.`);
  }
  return told;
}
