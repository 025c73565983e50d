import { Link2 } from 'lucide-react'
import type { Stored } from '@/core/database/documents'
import { personLabel } from '@/core/people/people'
import type { MeetingPoll } from '@/core/records/office'
import { hasMail } from '@/core/settings'
import { formatRecentTerm } from '@/core/time/formatDates'
import { db } from '@/platform/database'
import {
  cancelMeetingPoll,
  confirmPollOption,
  deleteMeetingPoll,
  pollAnswerLabels,
  pollAnswerLink,
  type PollSummary,
  sendPollInvitations,
  summarizeMeetingPoll,
} from '@/secretariat/meetingPolls'
import { MatterRow } from '@/secretariat/MatterRow'
import { useWriting } from '@/secretariat/useWriting'
import type { Obstacle, PlannedHour } from '../calendar/obstacleTo'
import { setAiToast } from '@/ui/aiToast'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { classes } from '@/ui/classes'
import { CopyButton } from '@/ui/CopyButton'
import { Section } from '@/ui/Section'
import { Table } from '@/ui/Table'
import { useText } from '@/ui/useText'

interface Props {
  poll: Stored<MeetingPoll>
  user: { email: string }
  /** He was given to another adviser since, or is kept from the secretariat. */
  isOthersClient: boolean
  obstacleFor: (owner: string, planned: PlannedHour) => Obstacle | null
}

export function OpenPoll({ poll, user, isOthersClient, obstacleFor }: Props) {
  const { t } = useText('sek.MeetingPollPanel')
  const { writing, write } = useWriting('[Uzgadnianie terminu]')
  const { id, title, ownerName, ownerEmail, leadName, place, options, participants, invitesSentAt } = poll
  const summary = summarizeMeetingPoll(poll)
  const owner = ownerName || personLabel(ownerEmail)
  const isBusy = writing !== null
  // Colleagues of those who run a poll read along, without its tokens.
  const runsIt = participants.every(({ token }) => token)
  const byMe = { actorEmail: user.email }
  const obstacles = invitesSentAt && runsIt ? summary.wyniki.flatMap((option) => obstacleOf(option) ?? []) : []

  function obstacleOf({ date, time }: PlannedHour) {
    return obstacleFor(ownerEmail, { date, time, minutes: poll.durationMin })
  }

  /** Without mail the people themselves have to pass it on. */
  async function run(action: () => Promise<void>, doneText: string, unsentText: string) {
    if (!(await write(id, action))) return
    setAiToast(hasMail ? { type: 'success', message: doneText } : { type: 'warning', message: unsentText })
  }

  function confirm(option: PlannedHour & { id: string }) {
    const obstacle = obstacleOf(option)
    if (obstacle?.isRefusal) return setAiToast({ type: 'error', message: obstacle.text })
    return run(
      () => confirmPollOption(db, poll, option.id, byMe),
      t('terminWpisanyDoKalendarzaUczestnicyPowia'),
      t('terminWpisanyBezPoczty'),
    )
  }

  return (
    <MatterRow
      title={title}
      tone={summary.gotowe ? 'success' : undefined}
      meta={[owner, leadName, place].filter(Boolean).join(' • ')}
      badges={
        invitesSentAt ? (
          <Badge tone={summary.gotowe ? 'success' : 'info'}>
            {t('odpowiedzi', { ile: summary.odpowiedzialo, z: summary.osob })}
          </Badge>
        ) : (
          <Badge>{t('niewyslane')}</Badge>
        )
      }
      actions={
        runsIt &&
        (invitesSentAt ? (
          <Button
            variant="danger-quiet"
            disabled={isBusy}
            onClick={() => write(id, () => cancelMeetingPoll(db, id, user.email))}
          >
            {t('odwolaj')}
          </Button>
        ) : (
          <>
            {!isOthersClient && (
              <Button
                variant="primary"
                disabled={isBusy}
                onClick={() =>
                  run(
                    () => sendPollInvitations(db, poll, byMe),
                    t('zaproszeniaPoszlyDoOsob', { length: summary.osob }),
                    t('bezPocztyPrzekazLinki', { links: t('linkiDlaUczestnikow') }),
                  )
                }
              >
                {t('wyslijZaproszenia')}
              </Button>
            )}
            <Button
              variant="danger-quiet"
              disabled={isBusy}
              onClick={() => write(id, () => deleteMeetingPoll(db, poll))}
            >
              {t('usun')}
            </Button>
          </>
        ))
      }
    >
      {(invitesSentAt || (runsIt && !isOthersClient)) && <PollState summary={summary} isSent={!!invitesSentAt} />}
      {invitesSentAt && (
        <Table
          label={title}
          rows={participants}
          columns={[
            {
              header: t('osoba'),
              cell: ({ name, respondedAt }) => (
                <>
                  {name}
                  {!respondedAt && <span className="text-muted"> ({t('cisza')})</span>}
                </>
              ),
            },
            ...options.map((option) => ({
              header: formatRecentTerm(option),
              cell: ({ votes }: (typeof participants)[number]) => {
                const answer = votes?.[option.id] && pollAnswerLabels[votes[option.id]]
                return answer ? <Badge tone={answer.tone}>{answer.label()}</Badge> : '—'
              },
            })),
          ]}
        />
      )}
      {[...new Set(obstacles.map(({ text }) => text))].map((text) => (
        <p key={text} className="text-sm text-warning-text">
          {text}
        </p>
      ))}
      {invitesSentAt && runsIt && (
        <>
          {isOthersClient ? (
            <p className="text-sm text-warning-text">{t('klientInnegoDoradcy', { kto: owner })}</p>
          ) : (
            <div className="flex flex-wrap gap-2">
              {summary.wyniki.map((option) => (
                <Button
                  key={option.id}
                  disabled={isBusy}
                  className={classes(option.wszyscyMoga && 'border-success bg-success text-white')}
                  onClick={() => confirm(option)}
                >
                  {`${t('potwierdz')} ${formatRecentTerm(option)}`}
                </Button>
              ))}
            </div>
          )}
          <Section title={t('linkiDlaUczestnikow')} icon={Link2}>
            <ul className="flex flex-col gap-2">
              {participants.map(({ token, name }) => (
                <li key={token} className="flex items-center gap-3">
                  <span className="min-w-0 flex-1 truncate">{name}</span>
                  <CopyButton size="sm" text={pollAnswerLink(id, token)}>
                    {t('kopiujLink')}
                  </CopyButton>
                </li>
              ))}
            </ul>
          </Section>
        </>
      )}
    </MatterRow>
  )
}

function PollState({ summary, isSent }: { summary: PollSummary; isSent: boolean }) {
  const { t } = useText('sek.MeetingPollPanel')
  const { osob, odpowiedzialo, komplet, gotowe, najlepszy } = summary
  if (!najlepszy) return <p className="text-sm text-warning-text">{t('terminyMinely')}</p>
  if (!isSent) return <p className="text-sm text-soft">{t('zapytanieGotoweWyslijZaproszenia')}</p>
  if (!komplet) {
    return <p className="text-sm text-soft">{t('czekamyNaZOsob', { p0: osob - odpowiedzialo, osob })}</p>
  }
  return gotowe ? (
    <p className="text-sm font-semibold text-success-text">
      {t('wszyscyMogaMoznaPotwierdzac', { p0: formatRecentTerm(najlepszy) })}
    </p>
  ) : (
    <p className="text-sm text-warning-text">{t('wszyscyOdpowiedzieliAleNieMaTerminu')}</p>
  )
}
