import { useState } from 'react'
import { Button } from '@/ui/controls/Button.tsx'
import { TextInput } from '@/ui/controls/TextInput.tsx'
import { Wifi } from '@/ui/icons/icons.tsx'
import styles from './AiEndpointField.module.css'
import { testAssistant, type AssistantAnswer } from './assistantTest.ts'
import { defaultSettings } from '../settings.ts'

type AiEndpointFieldProps = {
  readonly endpoint: string
  readonly onChange: (endpoint: string) => void
}

export function AiEndpointField({ endpoint, onChange }: AiEndpointFieldProps) {
  const [isTesting, setIsTesting] = useState(false)
  const [answer, setAnswer] = useState<AssistantAnswer | null>(null)

  const test = async () => {
    setIsTesting(true)
    setAnswer(null)
    setAnswer(await testAssistant(endpoint))
    setIsTesting(false)
  }

  return (
    <div className="column">
      <div className={styles.line}>
        <TextInput
          aria-label="AI endpoint address"
          spellCheck={false}
          placeholder={defaultSettings.aiEndpoint}
          value={endpoint}
          onChange={(text) => onChange(text.trim())}
        />
        <Button icon={Wifi} disabled={isTesting || !endpoint} onClick={() => void test()}>
          {isTesting ? 'Testing…' : 'Test connection'}
        </Button>
      </div>
      {answer && (
        <p role="status" className={styles.answer} data-good={answer.reached || undefined}>
          {answer.text}
        </p>
      )}
    </div>
  )
}
