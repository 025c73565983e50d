/** Files of these kinds pass only through the server, which gives them to the claim's agent alone. */
export const rodzajeMedyczne: readonly string[] = ['kartaInf', 'wypis', 'wyniki', 'rachunkiLeczenie', 'kartaZgonu']

export function isMedicalDocumentKind(kind: string): boolean {
  return rodzajeMedyczne.includes(kind)
}
