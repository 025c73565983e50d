import { Gift, MessageSquareHeart } from 'lucide-react'
import { useState } from 'react'
import { userPath } from '@/core/database/paths'
import type { SessionUser } from '@/core/records/user'
import { db, updateDocument } from '@/platform/database'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { useText } from '@/ui/useText'
import {
  dayOfTest,
  dismissOffer,
  dismissSurvey,
  isOfferDue,
  isSurveyDue,
  noAnswers,
  sendTesterFeedback,
} from './testerProgram'
import { TesterSurvey, TesterThanks } from './TesterSurvey'

const barClass = 'flex-none rounded-none! @2xl/area:px-5 @2xl/area:py-3'

/** The two bars that testers get after some days of use, and the survey behind the first. */
export function TesterProgramPanel({ user }: { user: SessionUser }) {
  const { t } = useText('testerProgram')
  const [mountedAt] = useState(Date.now)
  const day = dayOfTest(user, mountedAt)
  const [invites, setInvites] = useState(() => !user.testerFeedbackSubmitted && isSurveyDue(day))
  const [informs, setInforms] = useState(() => isOfferDue(day))
  const [openWindow, setOpenWindow] = useState<'survey' | 'thanks' | null>(null)
  const [answers, setAnswers] = useState(noAnswers)

  function openSurvey() {
    setInvites(false)
    setOpenWindow('survey')
  }

  function closeInvitation() {
    dismissSurvey()
    setInvites(false)
  }

  function closeOffer() {
    dismissOffer(day)
    setInforms(false)
  }

  async function send() {
    await sendTesterFeedback(user, answers, day)
    setOpenWindow('thanks')
  }

  function closeThanks() {
    setOpenWindow(null)
    // At worst the survey is offered once more.
    updateDocument(db, userPath(user.uid), { testerFeedbackSubmitted: true }).catch(() => {})
  }

  if (openWindow === 'thanks') return <TesterThanks onClose={closeThanks} />
  if (openWindow === 'survey') {
    return (
      <TesterSurvey
        answers={answers}
        onChange={(change) => setAnswers((given) => ({ ...given, ...change }))}
        onSend={send}
        onClose={() => setOpenWindow(null)}
      />
    )
  }
  if (invites) {
    return (
      <Banner
        tone="accent"
        icon={MessageSquareHeart}
        className={barClass}
        onClose={closeInvitation}
        action={
          <Button size="sm" onClick={openSurvey}>
            {t('surveyBannerButton')}
          </Button>
        }
      >
        {t('surveyBannerText', { days: day })}
      </Banner>
    )
  }
  if (!informs) return null
  return (
    <Banner tone="success" icon={Gift} className={barClass} onClose={closeOffer}>
      {t('offerBannerText')}
    </Banner>
  )
}
