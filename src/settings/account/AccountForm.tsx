import { type ReactNode, type SubmitEvent, useState } from 'react'
import { StoredFields } from '@/ui/StoredFields'
import type { ActionReport } from '@/ui/toastMessage'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { useUnsavedDraft } from '@/ui/unsavedDraft'
import { useBusy } from '@/ui/useBusy'

interface Props {
  submitLabel: string
  submitDisabled?: boolean
  onSubmit: () => Promise<ActionReport>
  children: ReactNode
}

/** One of the small forms of the account window, with what came of sending it. */
export function AccountForm({ submitLabel, submitDisabled, onSubmit, children }: Props) {
  const [report, setReport] = useState<ActionReport | null>(null)
  const [isTyped, setTyped] = useState(false)
  const [isBusy, run] = useBusy()
  useUnsavedDraft(isTyped && !isBusy)

  function submit(event: SubmitEvent) {
    event.preventDefault()
    setReport(null)
    void run(async () => {
      const outcome = await onSubmit()
      setReport(outcome)
      if (outcome.type === 'success') setTyped(false)
    })
  }

  return (
    <form onSubmit={submit} onInput={() => setTyped(true)}>
      <StoredFields isStoring={isBusy} className="flex flex-col gap-3">
        {children}
        {report && <Banner tone={report.type === 'error' ? 'danger' : 'success'}>{report.message}</Banner>}
        <Button type="submit" variant="primary" className="self-end" disabled={submitDisabled} busy={isBusy}>
          {submitLabel}
        </Button>
      </StoredFields>
    </form>
  )
}
