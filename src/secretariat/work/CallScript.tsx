/*
 * Puts together the sentences to be read out for an item, with the adviser's name and the facts in
 * bold. Renewals and new leads return early with their own wording; what is left is an
 * appointment, whose text depends on whether it is still ahead.
 */
import { topicInWords } from '@/core/leads/leadVocabulary'
import { isAhead } from '@/core/leads/leadMeetings'
import { currentLanguage } from '@/core/texts/text'
import { warsawDateInDays } from '@/core/time/today'
import { warsawTermIn } from '@/leads/contact/callRules'
import { useText } from '@/ui/useText'
import type { SecretariatQueueItem } from '../workQueue'

/** What the assistant says on the phone. */
export function CallScript({ item }: { item: SecretariatQueueItem }) {
  const { t } = useText('secretariat')
  const office = <b>{item.bossName}</b>

  if (item.kind === 'renewal') {
    return (
      <p>
        {t('scriptRenewal1')} {office}. {t('scriptRenewal2')} <b>{item.endDate}</b>. {t('scriptRenewal3')}
      </p>
    )
  }
  if (item.kind === 'newLead') {
    return (
      <p>
        {t('scriptNew1')} {office} {t('scriptNew2')}
      </p>
    )
  }
  // The same test decides in `CallCard` whether the confirm button appears, so the past wording
  // and the missing button go together.
  const isPast = !isAhead(item, warsawTermIn(0))
  return (
    <p>
      {t('scriptConfirm1')} {office}
      {item.projectName && (
        <>
          {' '}
          {t('scriptProject')} <b>{item.projectName}</b>
        </>
      )}
      . {t(isPast ? 'scriptPast' : 'scriptConfirm2')}: <b>{spokenTopic(item.topic)}</b> <SpokenDay date={item.date} />
      {item.time && ` ${t('at')} ${item.time}`}.
    </p>
  )
}

/** The stored Polish kind reads better aloud than its short label. German writes its nouns large. */
function spokenTopic(topic: string): string {
  // German keeps its capitals; in other languages the topic stands in the middle of a sentence and
  // is lowered.
  const words = topicInWords(topic)
  return currentLanguage() === 'de' ? words : words.toLowerCase()
}

/**
 * Only today and tomorrow have words of their own. If today is 2026-03-01, then 2026-03-02 is
 * "tomorrow", while 2026-03-03 and 2026-02-28 are read as dates.
 */
function SpokenDay({ date }: { date: string }) {
  const { t } = useText('secretariat')
  if (date === warsawDateInDays(0)) return t('today')
  if (date === warsawDateInDays(1)) return t('tomorrow')
  return `${t('onDay')} ${date}`
}
