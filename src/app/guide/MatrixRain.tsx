import { useEffect, useRef } from 'react'

const hologramColor = '#4fd8ff'
const cell = 14
const signs = '01アイウエオカキクケコサシスセソ日月火水木金土KELVO'

/** The falling signs that hide the cut from one video to the next. */
export function MatrixRain({ intensity }: { intensity: number }) {
  const canvas = useRef<HTMLCanvasElement>(null)
  useEffect(() => rainOn(canvas.current!, intensity), [intensity])
  return <canvas ref={canvas} className="pointer-events-none absolute inset-0 size-full motion-reduce:hidden" />
}

function rainOn(canvas: HTMLCanvasElement, intensity: number): () => void {
  const pen = canvas.getContext('2d')!
  let rows: number[] = []
  let frame = requestAnimationFrame(draw)

  function restart() {
    canvas.width = canvas.clientWidth
    canvas.height = canvas.clientHeight
    rows = Array.from({ length: Math.floor(canvas.width / cell) }, () => -1 - Math.floor(Math.random() * 20))
  }

  function draw() {
    pen.globalAlpha = 1
    pen.fillStyle = 'rgba(6, 12, 24, 0.22)'
    pen.fillRect(0, 0, canvas.width, canvas.height)
    pen.globalAlpha = 0.55 * intensity
    pen.font = '13px monospace'
    for (const [column, row] of rows.entries()) {
      pen.fillStyle = Math.random() < 0.07 ? '#e7fbff' : hologramColor
      pen.fillText(signs[Math.floor(Math.random() * signs.length)], column * cell, row * cell)
      rows[column] = row * cell > canvas.height && Math.random() < 0.025 ? 0 : row + 1
    }
    frame = requestAnimationFrame(draw)
  }

  restart()
  window.addEventListener('resize', restart)
  return () => {
    cancelAnimationFrame(frame)
    window.removeEventListener('resize', restart)
  }
}
