const longestEmail = 120

/** The form in which e-mails are stored as keys and compared. */
export function toLowerTrimmed(value: unknown): string {
  return value ? String(value).toLowerCase().trim() : ''
}

export function poprawnyEmail(email: string | null | undefined): boolean {
  return !!email && email.length <= longestEmail && /^[^\s@]+@[^\s@]+\.[^\s@]{2,}$/.test(email)
}

/** A contact's key in the profile's `aliases`. A dot would split the field path. */
export function contactAliasKey(email: string | null | undefined): string {
  return toLowerTrimmed(email).replaceAll('.', '_')
}
