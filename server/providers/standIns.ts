// What answers in place of the outside services with TEST_PROVIDERS=1. Never used in a real installation.
import { type AiModel, type Company, ProviderFailure, type Providers } from './contract'

/** A file in `ai/cannedAnswers` exports a list of these. The first whose phrase stands in the prompt answers. */
export interface CannedAnswer {
  /**
   * Compared letter by letter, case included.
   */
  phrase: string
  answer: string | object
}

/**
 * Vite replaces this call with the default exports of the matching files. `eager` loads them at
 * once, so the search below needs no await.
 */
const cannedFiles = import.meta.glob<CannedAnswer[]>('./ai/cannedAnswers/*.ts', { eager: true, import: 'default' })

function cannedAnswerTo(prompt: string): string {
  // The files' lists are joined into one, and where several phrases fit, the earliest wins. A
  // narrow phrase therefore has to stand before a wider one.
  const canned = Object.values(cannedFiles)
    .flat()
    .find(({ phrase }) => prompt.includes(phrase))
  if (!canned) throw new ProviderFailure('AI stand-in: no canned answer fits')
  // An object goes out as JSON text, as a model would write it.
  return typeof canned.answer === 'string' ? canned.answer : JSON.stringify(canned.answer)
}

const ai: AiModel = {
  // The texts are joined by line breaks, so a phrase may come from any of them.
  generate: async ({ contents }) => ({
    text: cannedAnswerTo(contents.map(({ text }) => text).join('\n')),
    sources: [],
  }),
  // The images play no part: the prompt alone picks the answer.
  readImages: async (_images, { prompt }) => cannedAnswerTo(prompt),
}

/**
 * The keys are tax numbers as bare digits. A number written with dashes, or one not listed, finds
 * no company.
 */
const companies: Record<string, Company> = {
  '5260001246': {
    nazwa: 'Piekarnia Rogalik sp. z o.o.',
    ulica: 'Lipowa',
    nrDomu: '12',
    kodPocztowy: '00-950',
    miasto: 'Warszawa',
    pkd: '10.71.Z',
  },
  '6770065406': { nazwa: 'Studio "Kreska" s.c.', ulica: 'Długa', nrDomu: '3', kodPocztowy: '31-147', miasto: 'Kraków' },
  '7790001083': {
    nazwa: 'Trans-Bud Jan Sobol',
    ulica: 'Polna',
    nrDomu: '48A',
    kodPocztowy: '60-535',
    miasto: 'Poznań',
    dataRozpoczeciaDzialalnosci: '2011-04-01',
  },
}

export const standIns: Partial<Providers> = {
  ai,
  speech: { transcribe: async () => 'Klient prosi o telefon jutro o dziesiątej.' },
  registry: { byTaxNumber: async (nip) => companies[nip] ?? null },
  search: {
    // The same single hit, whatever is searched for.
    search: async () => [
      { title: 'Piekarnia Rogalik', description: 'Rodzinna piekarnia od 1994 roku.', url: 'https://rogalik.example/' },
    ],
  },
}
