import { classes } from './classes'
import { Spinner } from './Spinner'
import { useText } from './useText'

/** Waiting for something of unknown shape, such as a whole screen. It shows only after 200 ms. */
export function Loading({ text, className }: { text?: string; className?: string }) {
  const { t } = useText()
  return (
    <div
      role="status"
      className={classes(
        'flex animate-appear-late items-center justify-center gap-2 p-8 text-sm text-muted',
        className,
      )}
    >
      <Spinner />
      {text ?? t('common.loading')}
    </div>
  )
}
