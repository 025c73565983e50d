const built = import.meta.env.VITE_BUILT_AT

/** The last part is the time of the build, so that open pages learn of every one. */
export const appVersion = built ? `3.67.1.${built}` : '3.67.1'

function versionNumbers(version: string | number): number[] {
  return String(version)
    .split('.')
    .map((part) => Number(part) || 0)
}

/** Whether `a` is newer than `b`: 3.10 is newer than 3.9, and 3.67.1 than 3.67. */
export function isNewerVersion(a: string | number, b: string | number): boolean {
  const ours = versionNumbers(a)
  const theirs = versionNumbers(b)
  for (let index = 0; index < Math.max(ours.length, theirs.length); index++) {
    const difference = (ours[index] ?? 0) - (theirs[index] ?? 0)
    if (difference !== 0) return difference > 0
  }
  return false
}
