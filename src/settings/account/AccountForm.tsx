import { type ReactNode, type SubmitEvent, useState } from 'react'
import type { ActionReport } from '@/core/toastMessage'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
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
  const [isBusy, run] = useBusy()

  function submit(event: SubmitEvent) {
    event.preventDefault()
    setReport(null)
    void run(async () => setReport(await onSubmit()))
  }

  return (
    <form className="flex flex-col gap-3" onSubmit={submit}>
      {children}
      {report && <Banner tone={report.type === 'error' ? 'danger' : 'success'}>{report.message}</Banner>}
      <Button type="submit" variant="primary" className="self-end" disabled={submitDisabled} busy={isBusy}>
        {submitLabel}
      </Button>
    </form>
  )
}
