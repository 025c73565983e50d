// The mails to candidates. An office may word them itself; what it leaves empty is as here.
import { recruitmentTemplatesCollection } from '@/core/database/paths'
import type { SzablonRekrutacji, SzablonyRekrutacji } from '@/core/records/recruitment'
import { translateInto } from '@/core/texts/text'
import type { Reader } from '../database/contract'

interface Kind {
  nazwa: string
  temat: string
  tresc: string
  maAuto?: true
}

/** In the order in which they are listed. */
export const templateKinds: Record<string, Kind> = {
  rozmowa: {
    nazwa: 'server.recruitment.interviewName',
    temat: 'server.recruitment.interviewSubject',
    tresc: 'server.recruitment.interviewText',
  },
  odmowa: {
    nazwa: 'server.recruitment.refusalName',
    temat: 'server.recruitment.refusalSubject',
    tresc: 'server.recruitment.refusalText',
    maAuto: true,
  },
  witamy: {
    nazwa: 'server.recruitment.welcomeName',
    temat: 'server.recruitment.welcomeSubject',
    tresc: 'server.recruitment.welcomeText',
    maAuto: true,
  },
}

/** What an office has changed. */
export type OwnTemplates = Record<string, Partial<Pick<SzablonRekrutacji, 'auto' | 'temat' | 'tresc'>>>

/** The usual one until lately. Whoever has saved his templates since holds it as if it were his own. */
const formerRefusal = `Dzień dobry {imie},

dziękujemy za zgłoszenie na stanowisko: {stanowisko} i za poświęcony czas. Tym razem wybraliśmy inną osobę.

Życzymy powodzenia w dalszych poszukiwaniach.

Pozdrawiamy
{biuro}`

export const templatesPath = (orgId: string) => [recruitmentTemplatesCollection, orgId]

export async function templatesOf(
  documents: Pick<Reader, 'find'>,
  orgId: string,
  language = 'pl',
): Promise<SzablonyRekrutacji> {
  const stored = await documents.find<{ szablony?: OwnTemplates }>(templatesPath(orgId))
  // The screen sends back all that it shows, so the usual Polish words are stored with the office's own.
  const wording = (own: string | undefined, key: string) =>
    own && own !== translateInto('pl', key) && own !== formerRefusal ? own : translateInto(language, key)
  return Object.fromEntries(
    Object.entries(templateKinds).map(([kind, { nazwa, temat, tresc, maAuto = false }]) => {
      const own = stored?.szablony?.[kind]
      return [
        kind,
        {
          nazwa: translateInto('pl', nazwa),
          maAuto,
          auto: maAuto && own?.auto !== false,
          temat: wording(own?.temat, temat),
          tresc: wording(own?.tresc, tresc),
        },
      ]
    }),
  )
}

type Blanks = Record<'imie' | 'termin' | 'stanowisko' | 'biuro', string>

/** In one go, so that a value is never taken for a placeholder itself. Many write "{imię}", as the word is spelt. */
export function filledTemplate(text: string, blanks: Blanks): string {
  const values: Record<string, string> = { ...blanks, imię: blanks.imie }
  return text.replace(/\{(imi[eę]|termin|stanowisko|biuro)\}/g, (_, name: string) => values[name])
}
