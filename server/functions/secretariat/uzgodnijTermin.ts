// The page on which somebody who was invited says which times suit him. His own secret opens it, nothing else does.
import { z } from 'zod'
import { escapeHtml } from '@/core/texts/escapeHtml'
import { officePollsCollection, userPath } from '@/core/database/paths'
import { isAhead } from '@/core/leads/leadMeetings'
import type { MeetingPoll, PollAnswer, PollParticipant } from '@/core/records/office'
import type { UserProfile } from '@/core/records/user'
import { appointmentLimits, longestLine, longestList } from '@/core/limits/textLimits'
import { przytnij } from '@/core/texts/textTools'
import { termInWords } from '@/core/time/formatDates'
import { nowIso, warsawClock, warsawToday } from '@/core/time/today'
import { areIds } from '../../access/fields'
import type { Documents, Reader } from '../../database/contract'
import { sayTo } from '../../say'
import { assistantsOf } from '../../secretariat/assistantUidsOf'
import { perHour } from '../frame/throttle'
import { serverFunction } from '../frame/serverFunction'
import { smallPage } from '../frame/smallPage'

const answers: readonly PollAnswer[] = ['yes', 'maybe', 'no']
const answerKeys = {
  yes: 'sek.secretariatService.pasuje',
  maybe: 'sek.secretariatService.wOstatecznosci',
  no: 'sek.secretariatService.nieMoge',
}

/** In the language of whoever asks; where nobody is known to have asked, in Polish. */
function page(poll: MeetingPoll | undefined, body: string, status = 200): Response {
  return smallPage({ language: poll?.language, title: sayTo(poll)('sek.ankieta.tytul'), body, status })
}

interface Invitation {
  poll: MeetingPoll
  participant: PollParticipant
}

async function findInvitation(
  documents: Pick<Documents, 'find'>,
  pollId: string,
  token: string,
): Promise<Invitation | null> {
  if (!areIds(pollId) || !/^[0-9a-f]{32}$/.test(token)) return null
  const poll = await documents.find<MeetingPoll>([officePollsCollection, pollId])
  const participant = poll?.participants.find((one) => one.token === token)
  return poll && participant ? { poll, participant } : null
}

/** Whoever has gone, and left it to no assistant, reads no votes. */
async function isLookedAfter(documents: Reader, { ownerUid }: MeetingPoll): Promise<boolean> {
  const owner = await documents.find<UserProfile>(userPath(ownerUid))
  return (!!owner && !owner.isBlocked) || (await assistantsOf(documents, ownerUid, new Date())).length > 0
}

/** Nobody is asked about an hour that has gone by. */
function isToCome(option: { date: string; time: string }): boolean {
  return isAhead(option, { date: warsawToday(), time: warsawClock() })
}

function closedPage(poll: MeetingPoll | undefined): Response {
  return page(poll, `<h1>${escapeHtml(sayTo(poll)('sek.ankieta.zamknieta'))}</h1>`, 404)
}

function votingPage(invitation: Invitation | null, isSaved: boolean): Response {
  const coming = invitation?.poll.options.slice(0, longestList).filter(isToCome) ?? []
  if (invitation?.poll.status !== 'open' || coming.length === 0) return closedPage(invitation?.poll)
  const { poll, participant } = invitation
  const t = sayTo(poll)
  const options = coming.map(({ id, date, time }) => {
    const choices = answers.map(
      (answer) =>
        `<label><input type="radio" name="${escapeHtml(id)}" value="${answer}" required${participant.votes?.[id] === answer ? ' checked' : ''}>${escapeHtml(t(answerKeys[answer]))}</label>`,
    )
    return `<fieldset><legend>${escapeHtml(termInWords({ date, time }, poll.language))}</legend>${choices.join('')}</fieldset>`
  })
  const facts = [poll.place, `${Number(poll.durationMin)} min`].filter(Boolean).join(' · ')
  return page(
    poll,
    [
      isSaved && `<p class="note" role="status">${escapeHtml(t('sek.ankieta.zapisano'))}</p>`,
      `<h1>${escapeHtml(przytnij(poll.title, longestLine))}</h1>`,
      `<p>${escapeHtml(t('sek.ankieta.zaprasza', { name: poll.ownerName || poll.ownerEmail }))}<br>${escapeHtml(facts)}</p>`,
      poll.note && `<p>${escapeHtml(przytnij(poll.note, appointmentLimits.text))}</p>`,
      `<form method="post" enctype="text/plain">${options.join('')}<button>${escapeHtml(t('sek.ankieta.wyslij'))}</button></form>`,
    ]
      .filter(Boolean)
      .join('\n'),
  )
}

/** A plain form sends a line for each answer. */
function chosenAnswers(body: unknown): Record<string, string> {
  const lines = typeof body === 'string' ? body.slice(0, 2000).split(/\r?\n/) : []
  return Object.fromEntries(lines.map((line) => line.split('=', 2)))
}

export default serverFunction({
  method: ['GET', 'POST'],
  caller: 'anyone',
  throttle: perHour(120),
  // A mail program may have cut the link: who opens it gets the page that says so.
  query: z.object({ p: z.string().max(100).default(''), u: z.string().max(100).default('') }),
  body: z.unknown(),
  async handle({ documents, query: { p, u }, body, request }) {
    const asked = await findInvitation(documents, p, u)
    if (asked && !(await isLookedAfter(documents, asked.poll))) return closedPage(asked.poll)
    if (request.method !== 'POST') return votingPage(asked, false)
    const chosen = chosenAnswers(body)
    const saved = await documents.transaction(async (tx) => {
      const invitation = await findInvitation(tx, p, u)
      if (invitation?.poll.status !== 'open') return invitation
      const { poll } = invitation
      const votes = Object.fromEntries(
        poll.options.filter(isToCome).flatMap(({ id }) => {
          const answer = answers.find((one) => one === chosen[id])
          return answer ? [[id, answer]] : []
        }),
      )
      const participant = {
        ...invitation.participant,
        votes: { ...invitation.participant.votes, ...votes },
        respondedAt: nowIso(),
      }
      const participants = poll.participants.map((one) => (one.token === u ? participant : one))
      tx.update([officePollsCollection, p], { participants })
      return { poll, participant }
    })
    return votingPage(saved, true)
  },
})
