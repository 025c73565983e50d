/** Three digits, a hyphen and three digits, by which the support recognises an account's holder. */
export function drawSupportPin(): string {
  const [random] = crypto.getRandomValues(new Uint32Array(1))
  const digits = String(100_000 + (random % 900_000))
  return `${digits.slice(0, 3)}-${digits.slice(3)}`
}
