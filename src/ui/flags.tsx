import type { ReactNode } from 'react'
import type { Language } from '@/core/texts/languages'

const [width, height] = [20, 14]

function bands(...colors: string[]) {
  const step = height / colors.length
  return colors.map((color, place) => <rect key={place} y={place * step} width={width} height={height} fill={color} />)
}

function pales(...colors: string[]) {
  const step = width / colors.length
  return colors.map((color, place) => <rect key={place} x={place * step} width={width} height={height} fill={color} />)
}

const greekBlue = '#0d5eaf'

const drawings: Record<Language['flag'], ReactNode> = {
  PL: bands('#fff', '#dc143c'),
  GB: (
    <>
      {bands('#012169')}
      <path d="M0 0l20 14M20 0L0 14" stroke="#fff" strokeWidth={2.8} />
      <path d="M0 0l20 14M20 0L0 14" stroke="#c8102e" />
      <path d="M10 0v14M0 7h20" stroke="#fff" strokeWidth={4.6} />
      <path d="M10 0v14M0 7h20" stroke="#c8102e" strokeWidth={2.6} />
    </>
  ),
  DE: bands('#000', '#d00', '#ffce00'),
  NL: bands('#ae1c28', '#fff', '#21468b'),
  FR: pales('#0055a4', '#fff', '#ef4135'),
  RO: pales('#002b7f', '#fcd116', '#ce1126'),
  CZ: (
    <>
      {bands('#fff', '#d7141a')}
      <path d="M0 0l10 7-10 7z" fill="#11457e" />
    </>
  ),
  SK: bands('#fff', '#0b4ea2', '#ee1c25'),
  HU: bands('#ce2939', '#fff', '#477050'),
  BG: bands('#fff', '#00966e', '#d62612'),
  GR: (
    <>
      {bands(...Array.from({ length: 9 }, (_, place) => (place % 2 ? '#fff' : greekBlue)))}
      <rect width={7.8} height={7.8} fill={greekBlue} />
      <path d="M3.9 0v7.8M0 3.9h7.8" stroke="#fff" strokeWidth={1.55} />
    </>
  ),
  ES: bands('#aa151b', '#f1bf00', '#f1bf00', '#aa151b'),
  IT: pales('#009246', '#fff', '#ce2b37'),
  TR: (
    <>
      {bands('#e30a17')}
      <circle cx={7.4} cy={7} r={3.5} fill="#fff" />
      <circle cx={8.3} cy={7} r={2.8} fill="#e30a17" />
      <path d="M10.2 7l3.2-1-2 2.7V5.3l2 2.7z" fill="#fff" />
    </>
  ),
}

export function Flag({ country }: { country: Language['flag'] }) {
  return (
    <svg aria-hidden viewBox={`0 0 ${width} ${height}`} className="h-3.5 w-5 flex-none rounded-xs ring ring-black/12">
      {drawings[country]}
    </svg>
  )
}
