/*
 * Stores a medical file and its entry for a claim's agent. Rights and bytes are checked first,
 * then the file is saved, and a transaction writes the entry and an event for the claim's log.
 * Storage is not part of that transaction, so a failure there has to delete the file again.
 */
import { z } from 'zod'
import { isClosed, rodzajeMedyczne } from '@/core/claims/claimKinds'
import { acceptsFileType, fileLimits } from '@/core/limits/fileRules'
import { newId } from '@/core/database/ids'
import { claimPartPath } from '@/core/database/paths'
import type { DokumentMedyczny, ZdarzenieSprawy } from '@/core/records/claim'
import { przytnij } from '@/core/texts/textTools'
import { nowIso } from '@/core/time/today'
import { runApart } from '../../apart/runApart'
import { medicalFilePath } from '../../files/medicalFiles'
import { typeOfBytes } from '../../files/typeOfBytes'
import { say } from '../../say'
import { Refusal } from '../frame/Refusal'
import { serverFunction } from '../frame/serverFunction'
import { claimOfAgent } from './claimOfAgent'

const limit = fileLimits.medicalFile

/**
 * Goes from the cheapest check to the dearest: size, then type by content, then the search for
 * active content, which runs apart. Throws at the first that fails.
 */
async function checkFile(bytes: Buffer): Promise<void> {
  if (bytes.length > limit.maxBytes) throw new Refusal(413, say('server.fileTooLarge'), { blad: 'plik_za_duzy' })
  if (!acceptsFileType(limit, typeOfBytes(bytes)))
    throw new Refusal(400, say('server.fileTypeRefused'), { blad: 'typ_niedozwolony' })
  // One that can't be looked through in time is not taken either.
  if (await runApart('pdfRunsCode', bytes).catch(() => true))
    throw new Refusal(400, say('server.fileTypeRefused'), { blad: 'pdf_aktywna_tresc' })
}

/** Takes a medical file into a personal claim, once the client has consented. */
export default serverFunction({
  caller: 'signed-in',
  refusesVisits: true,
  maxMegabytes: 15,
  body: z.object({
    szkodaId: z.string().min(1),
    rodzaj: z.enum([...rodzajeMedyczne, 'inne']),
    nazwa: z.string(),
    /** Base64. */
    dane: z.string().min(1),
  }),
  async handle({ body: { szkodaId, rodzaj, nazwa, dane }, caller, documents, files }) {
    // Asked before the bytes are decoded and searched, so a stranger costs no work.
    await claimOfAgent(caller, documents, szkodaId)
    const bytes = Buffer.from(dane, 'base64')
    await checkFile(bytes)

    const id = newId()
    const path = medicalFilePath(szkodaId, id)
    const kiedy = nowIso()
    const entry: DokumentMedyczny = { typ: 'dokument', nazwa: przytnij(nazwa, 200), rodzaj, kto: caller.uid, kiedy }
    const author = { kto: caller.uid, ktoEmail: caller.email, kiedy, dlaKlienta: false }
    const event: ZdarzenieSprawy = { typ: 'dokumentMedyczny', opis: '', meta: {}, ...author }

    // Saved before the entry, so that no entry can point to a file that isn't there yet.
    await files.save(path, bytes, caller.uid)
    try {
      await documents.transaction(async (tx) => {
        // Read again inside the transaction: the agent, the consent or the status may have changed
        // while the file was checked and saved.
        const claim = await claimOfAgent(caller, tx, szkodaId)
        if (!claim.osobowa || !claim.zgodaMedyczna?.jest || isClosed(claim))
          throw new Refusal(409, say('szkody.sprawa.brakZgody'), { blad: 'brak-zgody-medycznej' })
        tx.create(claimPartPath(szkodaId, 'medyczne', id), entry)
        tx.create(claimPartPath(szkodaId, 'zdarzenia', newId()), event)
      })
    } catch (error) {
      // Without this, a refusal for want of consent would leave health data in storage with no
      // entry leading to it.
      await files.delete(path)
      throw error
    }
    return { id }
  },
})
