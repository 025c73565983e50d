// This device remembers when its board was changed and looked at.
import { useEffect, useState } from 'react'
import { readStored, writeStored } from '@/platform/deviceStore'

const changedKey = 'kelvo_dev_last_change'
const viewedKey = 'kelvo_dev_last_viewed'
const checkedAfterMs = 3000
const viewedAfterMs = 4000

const storedTime = (key: string) => Number(readStored(key)) || 0

export function markBoardChange(): void {
  writeStored(changedKey, String(Date.now()))
}

/** Whether the board was changed since it was last looked at. */
export function useChangeDot(): boolean {
  const [isChanged, setChanged] = useState(false)

  useEffect(() => {
    let check: ReturnType<typeof setTimeout>
    const lookLater = () => {
      check = setTimeout(() => setChanged(storedTime(changedKey) > storedTime(viewedKey)), checkedAfterMs)
    }
    lookLater()
    const views = setInterval(() => {
      writeStored(viewedKey, String(Date.now()))
      setChanged(false)
      lookLater()
    }, viewedAfterMs)
    return () => {
      clearTimeout(check)
      clearInterval(views)
    }
  }, [])

  return isChanged
}
