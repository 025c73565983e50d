import { useEffect } from 'react'
import { noteAiUsed } from '../guide/usedAi'

export default function FirstAiUse() {
  useEffect(() => noteAiUsed(), [])
  return null
}
