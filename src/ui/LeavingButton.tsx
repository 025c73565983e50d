import { createContext, use, useState } from 'react'
import { Button, type ButtonProps } from './Button'
import { LeaveQuestion } from './LeaveQuestion'

/** Whether something typed or said would go with the window around it. */
export const WouldLose = createContext(false)

interface Props extends Omit<ButtonProps, 'onClick'> {
  onClick: () => unknown
}

/** For a window's button that leads elsewhere: as the cross, it asks first. */
export function LeavingButton({ onClick, ...button }: Props) {
  const asks = use(WouldLose)
  const [isAsking, setAsking] = useState(false)

  function leave() {
    setAsking(false)
    void onClick()
  }

  return (
    <>
      <Button {...button} data-zostaw-mikrofon={asks || undefined} onClick={asks ? () => setAsking(true) : onClick} />
      {isAsking && <LeaveQuestion onLeave={leave} onStay={() => setAsking(false)} />}
    </>
  )
}
