interface Change {
  /** The lines of the earlier text that it replaces. */
  start: number
  end: number
  lines: string[]
}

/** A text that two people have changed: each one's lines, and where both changed the same ones, both versions. */
export function mergeLines(before: string, mine: string, theirs: string): string {
  const old = before.split('\n')
  const changes = [changeOf(old, theirs.split('\n')), changeOf(old, mine.split('\n'))]
  const [first, second] = changes.toSorted((a, b) => a.start - b.start || a.end - b.end)
  if (first.end <= second.start) {
    const between = old.slice(first.end, second.start)
    return [...old.slice(0, first.start), ...first.lines, ...between, ...second.lines, ...old.slice(second.end)].join(
      '\n',
    )
  }
  const start = first.start
  const end = Math.max(first.end, second.end)
  const versions = changes.map((one) => [...old.slice(start, one.start), ...one.lines, ...old.slice(one.end, end)])
  return [...old.slice(0, start), ...versions.flat(), ...old.slice(end)].join('\n')
}

function changeOf(old: readonly string[], lines: readonly string[]): Change {
  const most = Math.min(old.length, lines.length)
  let start = 0
  while (start < most && old[start] === lines[start]) start++
  let same = 0
  while (same < most - start && old.at(-1 - same) === lines.at(-1 - same)) same++
  return { start, end: old.length - same, lines: lines.slice(start, lines.length - same) }
}
