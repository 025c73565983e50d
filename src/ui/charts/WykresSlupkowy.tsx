import { chartColor, paleColor } from './chartColors'

const roomForValue = 24

interface Props {
  dane: readonly number[]
  etykiety: readonly string[]
  /** Height in pixels. */
  wys?: number
  /** The CSS colours of the bars and of the last one. */
  kolor?: string
  ostatni?: string
  format?: (value: number) => string
}

/** Bars over time; the last one, the present, stands out. */
export function WykresSlupkowy({ dane, etykiety, wys = 150, kolor, ostatni = chartColor(0), format = String }: Props) {
  const highest = Math.max(1, ...dane)

  return (
    <div className="flex gap-1 @2xl/area:gap-1.5">
      {dane.map((value, place) => {
        const title = `${etykiety[place]}: ${format(value)}`
        return (
          <div
            key={place}
            role="img"
            aria-label={title}
            title={title}
            className="group/bar flex min-w-0 flex-1 flex-col items-center"
          >
            <div className="flex w-full flex-col items-center justify-end border-b" style={{ height: wys }}>
              <span className="num mb-0.5 text-2xs font-medium whitespace-nowrap opacity-0 transition-opacity group-hover/bar:opacity-100 group-active/bar:opacity-100">
                {format(value)}
              </span>
              <div
                className="w-full max-w-14 flex-none rounded-t-sm"
                style={{
                  height: Math.max(2, (value / highest) * (wys - roomForValue)),
                  backgroundColor: place === dane.length - 1 ? ostatni : (kolor ?? paleColor(chartColor(0))),
                }}
              />
            </div>
            <span className="caption mt-1 max-w-full truncate narrow:text-2xs">{etykiety[place]}</span>
          </div>
        )
      })}
    </div>
  )
}
