import { Banner } from '@/ui/Banner'

/** Stays in sight in a long window, wherever the button stands that has failed. */
export function StickyError({ text }: { text: string }) {
  return (
    <Banner tone="danger" className="sticky -top-3 z-sticky">
      {text}
    </Banner>
  )
}
