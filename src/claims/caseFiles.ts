// A claim's files. Medical ones pass only through the server, and never reach the AI.
import type { Stored } from '@/core/database/documents'
import { bezpiecznaNazwaPliku, fileLimits } from '@/core/limits/fileRules'
import { claimsCollection, storagePath } from '@/core/database/paths'
import type { DokumentMedyczny, DokumentSprawy } from '@/core/records/claim'
import type { Moment } from '@/core/time/readTimes'
import { blobToBase64 } from '@/platform/base64'
import { callFunction, type CallResult } from '@/platform/callFunction'
import { deleteStoredFile, fileAddress, uploadFile } from '@/platform/files'
import { saveFile } from '@/platform/saveFile'
import {
  ClaimError,
  type Sprawa,
  wykreslDokumentSprawy,
  zapiszZmianySprawy,
  zarejestrujDokumentSprawy,
  zBrakiem,
} from './caseServices'
import type { ClaimsContext } from './claimsContext'

export async function dodajDokumentSprawy(
  ctx: ClaimsContext,
  claim: Sprawa,
  file: File,
  rodzaj = 'inne',
  now: Moment = Date.now(),
): Promise<{ sprawa: Sprawa; dokumentId: string }> {
  if (file.size > fileLimits.claimFile.maxBytes) throw new ClaimError('plik-za-duzy')
  const orgId = ctx.orgIdKonta || claim.orgId
  if (!orgId) throw new ClaimError('brak-biura')
  const name = `${Number(now)}_${bezpiecznaNazwaPliku(file.name)}`
  const sciezka = storagePath(claimsCollection, orgId, claim.id, name)
  await uploadFile(sciezka, file)
  return zarejestrujDokumentSprawy(
    ctx,
    claim,
    { nazwa: file.name, rodzaj, sciezka, typ: file.type, rozmiar: file.size },
    now,
  )
}

/** The record goes first: it may be refused, and then the file must still be there. */
export async function usunDokumentSprawy(
  ctx: ClaimsContext,
  claim: Sprawa,
  document: Stored<DokumentSprawy>,
): Promise<Sprawa> {
  const changed = await wykreslDokumentSprawy(ctx, claim, document)
  await deleteStoredFile(document.sciezka)
  return changed
}

/** An address that opens the file, to be asked for anew each time. */
export function adresPlikuSprawy(sciezka: string): Promise<string> {
  return fileAddress(sciezka)
}

function checkAnswer({ ok, status, answer }: CallResult<{ blad: string }>): void {
  if (!ok) throw new ClaimError(answer.blad ?? `serwer-${status}`)
}

export async function wgrajDokumentMedyczny(
  ctx: ClaimsContext,
  claim: Sprawa,
  file: File,
  rodzaj: string,
): Promise<Sprawa> {
  if (file.size > fileLimits.medicalFile.maxBytes) throw new ClaimError('plik_za_duzy')
  const said = { szkodaId: claim.id, rodzaj, nazwa: file.name, dane: await blobToBase64(file) }
  const result = await callFunction<{ id: string; blad: string }>('szkodaMedycznyWgraj', said)
  checkAnswer(result)
  return zapiszZmianySprawy(ctx, claim, (stored) => zBrakiem(stored, rodzaj, result.answer.id ?? ''))
}

export async function pobierzDokumentMedyczny(claim: Sprawa, document: Stored<DokumentMedyczny>): Promise<void> {
  const query = { s: claim.id, d: document.id }
  const result = await callFunction<{ blad: string }>('szkodaMedycznyPobierz', undefined, { method: 'GET', query })
  checkAnswer(result)
  saveFile(document.nazwa || 'dokument', await result.response.blob())
}

/** The client withdraws his consent: what is stored of his health goes. */
export async function cofnijZgodeMedyczna({ id }: Sprawa): Promise<void> {
  checkAnswer(await callFunction('szkodaCofnijZgode', { szkodaId: id }))
}

export async function usunDokumentMedyczny(claim: Sprawa, document: Stored<DokumentMedyczny>): Promise<void> {
  checkAnswer(await callFunction('szkodaMedycznyUsun', { szkodaId: claim.id, dokumentId: document.id }))
}
