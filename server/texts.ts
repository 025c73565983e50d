// On the server the language is an argument (`translateInto`), never a switch; `translate` stays Polish.
import { isLanguageCode } from '@/core/texts/languages'
import { addCatalogue, type Catalogue } from '@/core/texts/text'

const catalogues = import.meta.glob<Catalogue>('../catalogues/*/index.ts', { eager: true, import: 'default' })

export function loadServerTexts(): void {
  for (const [file, catalogue] of Object.entries(catalogues)) {
    const language = file.split('/').at(-2)
    if (isLanguageCode(language)) addCatalogue(language, catalogue)
  }
}
