import { limitTo, type Transaction, where } from '@/core/database/documents'
import { newId } from '@/core/database/ids'
import { candidatesCollection } from '@/core/database/paths'
import type { Kandydat, PlikKandydata, RodzajPlikuKandydata } from '@/core/records/recruitment'
import { przytnij } from '@/core/texts/textTools'
import { calendarAddMonths } from '@/core/time/days'
import { dzisIso } from '@/core/time/today'
import { runApart } from '../apart/runApart'
import { candidateFilePath, candidateFilesOf, type FileFault, shortTypeName } from '../files/candidateFiles'
import { typeOfBytes } from '../files/typeOfBytes'
import { enqueue } from '../jobs/frame/enqueue'
import type { Services } from '../services'

export interface GivenFile {
  nazwa: string
  rodzaj: RodzajPlikuKandydata
  bytes: Buffer
}

/** From Base64; with the fault of a file that is not taken. */
export async function readGivenFile(file: { nazwa: string; dane: string; rodzaj?: string }) {
  const bytes = Buffer.from(file.dane, 'base64')
  const nazwa = przytnij(file.nazwa, 200) || 'plik'
  const rodzaj = (['cv', 'list', 'certyfikat'] as const).find((kind) => kind === file.rodzaj) ?? 'inny'
  const fault = await runApart('candidateFileFault', nazwa, bytes).catch((): FileFault => 'plik_uszkodzony')
  return { file: { nazwa, rodzaj, bytes } satisfies GivenFile, fault }
}

const monthsKept = { usual: 6, withConsent: 12 }

type NewCandidate = Omit<Kandydat, 'etap' | 'usunacPo' | 'mozliwyDuplikat' | 'pliki' | 'faktyCV' | 'zaktualizowano'>

/** Stores the candidate with his files, and starts the reading of his CV and the mail that confirms his application. */
export async function storeCandidate(
  services: Services,
  given: NewCandidate,
  { files, sendsMail }: { files: readonly GivenFile[]; sendsMail: boolean },
): Promise<string> {
  const { documents } = services
  const id = newId()
  const sameAddress = [where('orgId', '==', given.orgId), where('email', '==', given.email), limitTo(1)]
  const isKnown = given.email !== '' && (await documents.list([candidatesCollection], sameAddress)).length > 0
  const months = given.zgody?.przyszle ? monthsKept.withConsent : monthsKept.usual

  const pliki: PlikKandydata[] = []
  try {
    for (const file of files) pliki.push(await saveFile(services, id, file))
    const hasCv = pliki.some(({ rodzaj }) => rodzaj === 'cv')
    const candidate: Kandydat = {
      ...given,
      etap: 'nowy',
      zaktualizowano: given.utworzono,
      usunacPo: calendarAddMonths(dzisIso(), months),
      pliki,
      ...(isKnown && { mozliwyDuplikat: true }),
      ...(sendsMail && { emailPotwierdzenie: { stan: 'czeka' } }),
      ...(hasCv && { faktyCV: { stan: 'czeka' } }),
    }
    await documents.batch((batch) => {
      batch.create([candidatesCollection, id], candidate)
      if (sendsMail) enqueue(batch, 'recruitmentMail', { candidateId: id })
      if (hasCv) enqueue(batch, 'cvReader', { candidateId: id, since: Date.now() })
    })
  } catch (error) {
    await services.files.deleteAll(candidateFilesOf(id))
    throw error
  }
  return id
}

async function saveFile({ files }: Services, candidateId: string, file: GivenFile): Promise<PlikKandydata> {
  const id = newId()
  await files.save(candidateFilePath(candidateId, id), file.bytes)
  return { id, nazwa: file.nazwa, rodzaj: file.rodzaj, typ: shortTypeName(typeOfBytes(file.bytes)) }
}

/** One more file for a candidate who is there already. `write` may refuse and puts the entry into his record. */
export async function addCandidateFile(
  services: Services,
  candidateId: string,
  file: GivenFile,
  write: (tx: Transaction, entry: PlikKandydata) => Promise<void>,
): Promise<void> {
  const entry = await saveFile(services, candidateId, file)
  try {
    await services.documents.transaction(async (tx) => {
      await write(tx, entry)
      if (entry.rodzaj === 'cv') enqueue(tx, 'cvReader', { candidateId, since: Date.now() })
    })
  } catch (error) {
    await services.files.delete(candidateFilePath(candidateId, entry.id))
    throw error
  }
}
