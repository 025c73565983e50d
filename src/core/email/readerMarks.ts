/** What the mailer fills in for each reader: his first name, or his address. */
const ofReader = /^(?:(imi[eę]|name)|email)$/iu
const mark = /\{\{\s{0,9}([^{}]{1,40}?)\s{0,9}\}\}/g

/** People type "{{imię}}" and "{{ Imie }}" too. */
export function withPlainMarks(text: string): string {
  return text.replace(mark, (written, name: string) => {
    const known = ofReader.exec(name)
    return known ? `{{${known[1] ? 'imie' : 'email'}}}` : written
  })
}

/** Marks that every reader would see as they stand. */
export function unknownMarks(text: string): string[] {
  return [...new Set([...text.matchAll(mark)].flatMap(([written, name]) => (ofReader.test(name) ? [] : written)))]
}
