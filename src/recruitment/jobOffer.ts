// A job offer and its public page. Its id is the page's code.
import type { Stored } from '@/core/database/documents'
import { losoweId32 } from '@/core/database/ids'
import { jobOffersCollection } from '@/core/database/paths'
import type { Organization } from '@/core/records/organization'
import type { OfertaPracy } from '@/core/records/recruitment'
import { offerFieldLimits } from '@/core/recruitment/limits'
import { przytnij } from '@/core/texts/textTools'
import { nowIso } from '@/core/time/today'
import { type Database, runBatch, setDocument, updateDocument } from '@/platform/database'
import { saveForm } from '@/ui/saveForm'
import { parametrJezyka } from './recruitmentCalls'

/** The stored texts, which candidates read too. */
export const stanowiskaOfert = [
  'Agent ubezpieczeniowy',
  'Doradca finansowy (kredyty)',
  'Agent ubezpieczeniowy (praca zdalna)',
  'Asystent(ka) biura',
]
export const formyWspolpracy = ['Umowa agencyjna', 'B2B', 'Umowa o pracę i prowizja']
export const formyWynagrodzenia = ['Prowizja', 'Podstawa i prowizja']

export type OfferForm = Record<keyof typeof offerFieldLimits, string>

const fieldNames = Object.keys(offerFieldLimits) as (keyof OfferForm)[]

const formOf = (value: (name: keyof OfferForm) => string | undefined) =>
  Object.fromEntries(fieldNames.map((name) => [name, przytnij(value(name), offerFieldLimits[name])])) as OfferForm

/** What the office has said in its newest offer is offered again. */
export function firstOfferForm(
  offer: OfertaPracy | null,
  newest: OfertaPracy | undefined,
  office: Partial<Organization & { address: string }> | null,
): OfferForm {
  const name = office?.companyName || office?.name || ''
  const contact = [office?.companyName, office?.address].filter(Boolean).join(', ')
  const usual: OfferForm = {
    stanowisko: stanowiskaOfert[0],
    forma: formyWspolpracy[0],
    wynagrodzenie: formyWynagrodzenia[0],
    ...{ miasto: '', tytul: '', opis: '' },
    nazwaBiura: newest?.nazwaBiura ?? name,
    kontaktRodo: newest?.kontaktRodo ?? contact,
  }
  const mayBeEmpty = ['nazwaBiura', 'kontaktRodo']
  return formOf((field) =>
    mayBeEmpty.includes(field) ? (offer?.[field] ?? usual[field]) : offer?.[field] || usual[field],
  )
}

interface TypedOffer {
  /** As it was when the form opened. */
  offer: Stored<OfertaPracy> | null
  form: OfferForm
  orgId: string
  email: string
}

/** Gives the id of a new offer; null when one was changed, false when the person goes back to the form. */
export async function saveOffer(
  db: Database,
  { offer, form, orgId, email }: TypedOffer,
): Promise<string | null | false> {
  const now = nowIso()
  const typed = formOf((name) => form[name])
  const others = { ...parametrJezyka(), zaktualizowano: now }
  if (offer) {
    const read = (stored: Partial<OfertaPracy> | null) => formOf((name) => stored?.[name])
    const isSaved = await saveForm<OfferForm, OfertaPracy>(
      db,
      [jobOffersCollection, offer.id],
      { opened: read(offer), edited: typed },
      { read, write: (changes) => ({ ...changes, ...others }) },
    )
    return isSaved && null
  }
  const id = losoweId32()
  const created: OfertaPracy = { ...typed, ...others, orgId, aktywna: true, utworzono: now, utworzyl: email }
  await setDocument(db, [jobOffersCollection, id], created)
  return id
}

export function przelaczOferte(db: Database, { id, aktywna }: Stored<OfertaPracy>): Promise<void> {
  return updateDocument(db, [jobOffersCollection, id], { aktywna: !aktywna, zaktualizowano: nowIso() })
}

/** The same offer under a new address. The old one ends at once, and keeps its candidates and figures. */
export function nowyLinkOferty(db: Database, offer: Stored<OfertaPracy>): Promise<void> {
  const now = nowIso()
  const copy: OfertaPracy = {
    ...formOf((name) => offer[name]),
    orgId: offer.orgId,
    aktywna: true,
    utworzono: offer.utworzono || now,
    utworzyl: offer.utworzyl || '',
    zaktualizowano: now,
    ...(offer.jezyk && { jezyk: offer.jezyk }),
  }
  return runBatch(db, (batch) => {
    batch.create([jobOffersCollection, losoweId32()], copy)
    batch.update([jobOffersCollection, offer.id], { aktywna: false, zaktualizowano: now })
  })
}

/** In a list: title, city, and whether it takes applications. */
export function offerLabel({ tytul, miasto, aktywna }: OfertaPracy, untitled: string, off: string): string {
  return `${tytul || untitled}${miasto ? `, ${miasto}` : ''}${aktywna ? '' : off}`
}
