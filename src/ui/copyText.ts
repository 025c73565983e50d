/** True when the text is on the clipboard. */
export async function copyText(text: string): Promise<boolean> {
  try {
    await navigator.clipboard.writeText(text)
    return true
  } catch {
    return copyThroughCommand(text)
  }
}

/** Pages served without https, and some phone shells, have no clipboard but this one. */
function copyThroughCommand(text: string): boolean {
  const fill = (event: ClipboardEvent) => {
    event.clipboardData?.setData('text/plain', text)
    event.preventDefault()
  }
  document.addEventListener('copy', fill)
  const copied = document.execCommand?.('copy') ?? false
  document.removeEventListener('copy', fill)
  return copied
}
