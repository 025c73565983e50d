import { Eye, EyeOff } from 'lucide-react'
import { useState } from 'react'
import { IconButton } from './IconButton'
import { TextInput, type TextInputProps } from './TextInput'
import { useText } from './useText'

export function PasswordInput(props: Omit<TextInputProps, 'type' | 'end'>) {
  const { t } = useText('kit')
  const [isShown, setIsShown] = useState(false)

  return (
    <TextInput
      autoCapitalize="none"
      spellCheck={false}
      {...props}
      type={isShown ? 'text' : 'password'}
      end={
        <IconButton
          idle
          size="sm"
          icon={isShown ? EyeOff : Eye}
          label={isShown ? t('hidePassword') : t('showPassword')}
          onClick={() => setIsShown(!isShown)}
        />
      }
    />
  )
}
