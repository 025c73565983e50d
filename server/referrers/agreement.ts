// The agreement that a referrer reads and accepts in his zone, and its PDF.
import { createHash } from 'node:crypto'
import type { Stored } from '@/core/database/documents'
import { referrerAgreementsCollection, referrerFilesFolder, storagePath } from '@/core/database/paths'
import { nazwaLubEmail } from '@/core/people/people'
import type { ProfilPolecajacego, StatusUmowy } from '@/core/records/referrer'
import { wbudowanyWzorUmowy } from '@/core/referrers/builtInAgreement'
import { wypelnijUmowe } from '@/core/referrers/referrerAgreement'
import { pelneImie } from '@/core/referrers/referrers'
import { zdanieWarunku, zdanieWynagrodzenia } from '@/core/referrers/referrerTerms'
import { formatDateDMY } from '@/core/time/formatDates'
import { warsawToday } from '@/core/time/today'
import type { Documents, Reader } from '../database/contract'
import type { FileStore } from '../files/store'
import { pdfWriter } from '../needs/pdfWriter'
import { officeOfReferrer } from './officeOfReferrer'

export interface StoredAgreement {
  orgId: string
  agentUid: string
  /** The template in force when he was added. */
  wzor: string
  /** The text that he accepted last, word for word. */
  przyjeta?: { tresc: string; skrot: string; wersja: number; kiedy: string }
}

export interface Agreement {
  tresc: string
  status: StatusUmowy
  zaakceptowana?: string
  /** Names exactly this text. */
  skrot: string
}

export const agreementPath = (referrerId: string) => [referrerAgreementsCollection, referrerId]

export function agreementStatusOf({ umowa }: Pick<ProfilPolecajacego, 'umowa'>): StatusUmowy {
  return umowa?.status ?? 'do_akceptacji'
}

const digestOf = (text: string) => createHash('sha256').update(text).digest('hex')

/** The accepted text, or the one that waits to be accepted. */
export async function readAgreement(
  reader: Pick<Reader, 'find'>,
  referrer: Stored<ProfilPolecajacego>,
  day = warsawToday(),
): Promise<Agreement> {
  const stored = await reader.find<StoredAgreement>(agreementPath(referrer.id))
  const status = agreementStatusOf(referrer)
  if (status === 'zaakceptowana' && stored?.przyjeta) {
    const { tresc, skrot, kiedy } = stored.przyjeta
    return { tresc, skrot, status, zaakceptowana: kiedy }
  }
  const { name, agent } = await officeOfReferrer(reader, referrer)
  const terms = referrer.noweWynagrodzenie ?? referrer.wynagrodzenie
  const tresc = wypelnijUmowe(stored?.wzor ?? wbudowanyWzorUmowy, {
    biuro: name,
    agent: agent && nazwaLubEmail(agent),
    polecajacy: pelneImie(referrer),
    wynagrodzenie_zdanie: zdanieWynagrodzenia(terms),
    warunek: zdanieWarunku(terms) || 'brak dodatkowego warunku',
    data: formatDateDMY(day),
  })
  return { tresc, status, skrot: digestOf(tresc) }
}

const longestTitle = 120
const pictureAddress = /^data:image\/(?:png|jpeg);base64,/

export async function agreementPdf(
  documents: Documents,
  referrer: Stored<ProfilPolecajacego>,
  { tresc, skrot, zaakceptowana }: Agreement,
): Promise<Buffer> {
  const { name, logo } = await officeOfReferrer(documents, referrer)
  const pdf = pdfWriter({ Title: 'Umowa z Polecającym', Author: name })
  if (pictureAddress.test(logo)) pdf.logo(Buffer.from(logo.replace(pictureAddress, ''), 'base64'))
  for (const [place, paragraph] of tresc.split(/\n{2,}/).entries()) {
    // An office's own text may begin with anything.
    if (place === 0 && paragraph.length <= longestTitle) pdf.title(paragraph)
    else if (paragraph.startsWith('§') && paragraph.length <= longestTitle) pdf.heading(paragraph)
    else pdf.paragraph(paragraph)
  }
  if (zaakceptowana) {
    pdf.heading('Akceptacja')
    pdf.paragraph(
      `Polecający: ${pelneImie(referrer)}. Umowa zaakceptowana kodem SMS dnia ${formatDateDMY(zaakceptowana)}.\nSkrót treści (SHA-256): ${skrot}`,
    )
  }
  return pdf.finish(`Umowa z Polecającym, ${pelneImie(referrer)}`)
}

export function agreementFile({ id, orgId }: Stored<ProfilPolecajacego>, version: number): string {
  return storagePath(referrerFilesFolder, orgId, id, `${version}.pdf`)
}

export async function readStoredPdf(files: FileStore, path: string): Promise<Buffer | null> {
  const file = await files.find(path)
  if (!file) return null
  const pieces: Buffer[] = []
  for await (const piece of files.read(file)) pieces.push(piece)
  return Buffer.concat(pieces)
}
