/** The side sections start open only where they stand beside the history, not above it. */
export function opensUnfolded(): boolean {
  return window.innerWidth > 1200
}
