import type { ComponentType } from 'react'

/** An icon of `lucide-react`, or any picture that takes the same two properties. */
export type Icon = ComponentType<{ size?: number; className?: string }>
