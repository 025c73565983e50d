import { LoaderCircle } from 'lucide-react'
import { classes } from './classes'

/** Only a picture: whatever is busy says so itself. For a whole area see `Loading`. */
export function Spinner({ size = 16, className }: { size?: number; className?: string }) {
  return <LoaderCircle size={size} className={classes('animate-spin', className)} />
}
