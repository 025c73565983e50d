import { Check } from 'lucide-react'

export function SuccessNote({ text }: { text: string | null | undefined }) {
  if (!text) return null
  return (
    <p role="status" className="flex gap-1.5 text-xs font-semibold text-success-text">
      <Check size={14} className="mt-px" />
      {text}
    </p>
  )
}
