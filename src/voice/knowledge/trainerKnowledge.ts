// The doctrine that the AI trainer applies. It travels only inside prompts and is long: import this file lazily.
// Each language has its own text, in the file named after its code; only the one asked for loads.
const texts = import.meta.glob<string>('./??.ts', { import: 'default' })

/** English for a language that has no text of its own. */
export async function getTrainerKnowledge(language = 'pl'): Promise<string> {
  const load = texts[`./${language}.ts`] ?? texts['./en.ts']
  return load()
}
