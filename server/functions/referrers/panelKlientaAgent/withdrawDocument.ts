import { z } from 'zod'
import { arrayUnion, where } from '@/core/database/documents'
import { makeHistoryEntry } from '@/core/leads/leadHistory'
import { leadPath, officeDocumentsCollection, secretariatRequestsCollection } from '@/core/database/paths'
import type { LeadFields } from '@/core/records/lead'
import type { OfficeDocument } from '@/core/records/office'
import type { SecretariatRequest } from '@/core/records/secretariat'
import { mayChangeLeadFields } from '../../../access/leadRights'
import { fileAddress } from '../../../files/fileAddress'
import type { FileStore, StoredFile } from '../../../files/store'
import { say } from '../../../say'
import { Refusal } from '../../frame/Refusal'
import { leadFor } from '../../frame/leadFor'
import type { Call } from '../../frame/serverFunction'

export const withdrawalBody = z.object({
  akcja: z.literal('dokumentCofnij'),
  leadId: z.string().min(1).max(200),
  url: z.string().min(1).max(2000),
})

/** The client may have kept the file's address, so the file gets another, wherever the office has noted the old one. */
export async function withdrawDocument(call: Call<'signed-in', z.output<typeof withdrawalBody>>): Promise<void> {
  const { caller, documents, files, settings } = call
  const { leadId, url } = call.body
  const lead = await leadFor(call, (caller, one) => mayChangeLeadFields(caller, one, ['documents']))
  const shared = lead.documents?.find((one) => one.url === url)
  if (!shared) throw new Refusal(400, say('server.unknownFile'))
  const key = /\/files\/([\w-]{32})\//.exec(url)?.[1]
  const file = key ? await files.findByKey(key) : null
  // An address can be typed into a card: of files that lie elsewhere nothing changes.
  const isOfClient = file?.path.startsWith('documents/') && file.path.split('/')[2] === leadId
  const address = file && isOfClient ? fileAddress(settings, await copyOf(files, file)) : url

  const ofClient = where('leadId', '==', leadId)
  const requests = await documents.list<SecretariatRequest>([secretariatRequestsCollection], [ofClient])
  const papers = await documents.list<OfficeDocument>([officeDocumentsCollection], [ofClient])
  await documents.transaction(async (tx) => {
    const stored = await tx.find<LeadFields>(leadPath(leadId))
    const changed = (stored?.documents ?? []).map((one) =>
      one.url === url ? { ...one, url: address, udostepnione: false } : one,
    )
    const entry = makeHistoryEntry('system', `W panelu klienta schowano: ${shared.name}`, caller.email)
    tx.update(leadPath(leadId), { documents: changed, history: arrayUnion(entry) })
    if (address === url) return
    for (const { id, attachment } of requests)
      if (attachment?.url === url) tx.update([secretariatRequestsCollection, id], { 'attachment.url': address })
    for (const { id, fileUrl } of papers)
      if (fileUrl === url) tx.update([officeDocumentsCollection, id], { fileUrl: address })
  })
  if (file && address !== url) await files.delete(file.path)
}

async function copyOf(files: FileStore, file: StoredFile): Promise<StoredFile> {
  const path = file.path.replace(/[^/]*$/, (name) => `${Date.now()}_${name.replace(/^\d+_/, '')}`)
  const pieces: Buffer[] = []
  for await (const piece of files.read(file)) pieces.push(piece)
  return files.save(path, Buffer.concat(pieces), file.uploaderUid ?? undefined)
}
