const alphabet = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789'
const idLength = 20

export function newDocumentId(): string {
  return Array.from(crypto.getRandomValues(new Uint32Array(idLength)), (n) => alphabet[n % alphabet.length]).join('')
}
