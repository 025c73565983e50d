import { Check, Copy, X } from 'lucide-react'
import { useEffect, useState } from 'react'
import { Button, type ButtonLook } from './Button'
import { copyText } from './copyText'
import { IconButton } from './IconButton'
import { useText } from './useText'

const answerShownMs = 2000

interface Props extends Omit<ButtonLook, 'icon'> {
  text: string
  /** The name of the icon button. */
  label?: string
  onCopied?: () => void
  className?: string
  /** With children it is a button with a text, else an icon button. */
  children?: string
}

/** Copies a text and shows for a moment whether that worked. */
export function CopyButton({ text, label, onCopied, className, children, ...look }: Props) {
  const { t } = useText('kit')
  const [outcome, setOutcome] = useState<'copied' | 'failed' | null>(null)

  useEffect(() => {
    if (!outcome) return
    const timer = setTimeout(() => setOutcome(null), answerShownMs)
    return () => clearTimeout(timer)
  }, [outcome])

  async function copy() {
    const copied = await copyText(text)
    setOutcome(copied ? 'copied' : 'failed')
    if (copied) onCopied?.()
  }

  const answer =
    outcome && { copied: { icon: Check, text: t('copied') }, failed: { icon: X, text: t('copyFailed') } }[outcome]
  const button = { icon: answer?.icon ?? Copy, className, onClick: () => void copy() }

  if (!children) {
    return <IconButton {...button} size={look.size === 'sm' ? 'sm' : 'md'} label={answer?.text ?? label ?? t('copy')} />
  }
  return (
    <Button {...look} {...button} aria-live="polite">
      {answer?.text ?? children}
    </Button>
  )
}
