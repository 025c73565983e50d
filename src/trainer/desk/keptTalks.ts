// Talks that were heard and not summed up yet. They stay on the device, for their agent alone, and go at sign-out.
import { outlivesPage, readStoredJson, removeStored, storedKeys, writeStored } from '@/platform/deviceStore'
import type { HeardTalk, Talk } from './deskState'

const prefix = 'kelvo_trainer_talk_'

const keyOf = (uid: string, { startedAt }: Pick<Talk, 'startedAt'>) => `${prefix}${uid} ${startedAt}`

/** Nothing is kept without a uid, as in a support session. */
export function keepTalk(uid: string, talk: Talk, transcript: string): HeardTalk {
  if (uid) writeStored(keyOf(uid, talk), JSON.stringify({ talk, transcript }))
  return { talk, transcript, isKept: uid !== '' && outlivesPage(keyOf(uid, talk)) }
}

export function forgetTalk(uid: string, talk: Pick<Talk, 'startedAt'>): void {
  removeStored(keyOf(uid, talk))
}

export function keptTalks(uid: string): HeardTalk[] {
  if (!uid) return []
  return storedKeys(`${prefix}${uid} `)
    .sort()
    .map((key) => readStoredJson<Partial<HeardTalk>>(key, {}))
    .flatMap(({ talk, transcript }) =>
      talk && transcript
        ? [{ talk: { ...talk, zgoda: talk.zgoda && new Date(talk.zgoda) }, transcript, isKept: true }]
        : [],
    )
}

export function forgetTalks(uid: string): void {
  for (const key of storedKeys(`${prefix}${uid} `)) removeStored(key)
}
