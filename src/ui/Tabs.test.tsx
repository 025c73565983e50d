import { render, screen } from '@testing-library/react'
import user from '@testing-library/user-event'
import { useState } from 'react'
import { expect, test } from 'vitest'
import { Tabs } from './Tabs'
import { TextInput } from './TextInput'
import { useUnsavedDraft } from './unsavedDraft'

function Form({ label }: { label: string }) {
  const [text, setText] = useState('')
  useUnsavedDraft(text !== '')
  return <TextInput aria-label={label} value={text} onChange={setText} />
}

function Screen() {
  const [tab, setTab] = useState('goals')
  const options = [
    { value: 'goals', label: 'Cele' },
    { value: 'people', label: 'Agenci' },
  ]
  return (
    <>
      <Form label="Obok" />
      <Tabs options={options} value={tab} onChange={setTab}>
        <Form key={tab} label={tab} />
      </Tabs>
    </>
  )
}

test('a tab asks before typed text goes with it, and says that it is there', async () => {
  render(<Screen />)
  const open = (name: RegExp) => user.click(screen.getByRole('tab', { name }))
  await user.type(screen.getByLabelText('Obok'), 'zostaje')
  await open(/Agenci/)
  expect(screen.getByLabelText('people')).toBeTruthy()

  await user.type(screen.getByLabelText('people'), 'x')
  expect(screen.getByRole('tab', { selected: true }).textContent).toBe('Agenciniezapisane')
  await open(/Cele/)
  await user.click(screen.getByRole('button', { name: 'Wróć do edycji' }))
  expect(screen.getByLabelText<HTMLInputElement>('people').value).toBe('x')

  await open(/Cele/)
  await user.click(screen.getByRole('button', { name: 'Wyjdź bez zapisywania' }))
  expect(screen.getByLabelText('goals')).toBeTruthy()
  expect(screen.queryByText('niezapisane')).toBeNull()
})
