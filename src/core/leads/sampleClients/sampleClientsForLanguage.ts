import { statusChangeText } from '../leadHistory'
import { statusSprzedana } from '../leadVocabulary'
import type { SampleClient, SampleStories } from './sampleClient'

const storyFiles = import.meta.glob<SampleStories>('./stories/*.ts', { eager: true, import: 'default' })

export const sampleInsurer = 'DEMO'

/** In all languages. */
export function sampleClients(): SampleClient[] {
  return Object.keys(storyFiles).flatMap((file) => sampleClientsForLanguage(file.slice('./stories/'.length, -3)))
}

const life = 'Ubezpieczenie na życie'

/** Polish for a language without stories of its own. */
export function sampleClientsForLanguage(languageTag = 'pl'): SampleClient[] {
  const language = languageTag.split('-')[0].toLowerCase()
  const { fresh, contacted, booked, insured } = storyFiles[`./stories/${language}.ts`] ?? storyFiles['./stories/pl.ts']

  return [
    client(1, fresh, ['Nowy']),
    {
      ...client(2, contacted, ['Kontakt']),
      meetingDaysFromNow: 1,
      meetingTime: '15:00',
      meetingTopic: 'Rozmowa telefoniczna',
      meetingNotes: contacted.nextStep,
    },
    {
      ...client(3, booked, ['Kontakt', 'Umówiony']),
      meetingDaysFromNow: 2,
      meetingTopic: 'Spotkanie u klienta',
      meetingNotes: booked.nextStep,
    },
    {
      ...client(4, insured, ['Umówiony', 'Spotkanie odbyte', statusSprzedana]),
      activePolicy: {
        id: 'demo',
        insurer: sampleInsurer,
        product: insured.product,
        number: 'DEMO-0001',
        policyCategory: 'life',
        premium: 2160,
        paymentFrequency: 'monthly',
        sumInsured: '300000',
      },
    },
  ]
}

/** No subscriber has such a number, and the domain is reserved for examples. */
function client(serial: number, { name, needs, note }: SampleStories['fresh'], statuses: string[]): SampleClient {
  const changes = statuses
    .filter((status) => status !== 'Nowy')
    .map((status) => ({ type: 'status' as const, content: statusChangeText(status) }))

  return {
    name,
    phone: `000 000 00${serial}`,
    email: `demo${serial}@example.com`,
    status: statuses[statuses.length - 1],
    needs,
    policyType: life,
    history: [...changes, { type: 'note', content: note }],
  }
}
