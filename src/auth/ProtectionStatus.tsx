import { ShieldCheck, ShieldOff } from 'lucide-react'
import { classes } from '@/ui/classes'

/** The line that says whether a safeguard is on. */
export function ProtectionStatus({ isOn, children }: { isOn: boolean; children: string }) {
  const Sign = isOn ? ShieldCheck : ShieldOff
  return (
    <p className={classes('flex gap-2 text-sm', isOn ? 'font-medium text-success-text' : 'text-muted')}>
      <Sign className="mt-px" />
      {children}
    </p>
  )
}
