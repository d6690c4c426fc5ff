import { Button } from '@/ui/controls/Button.tsx'
import { Pill } from '@/ui/controls/Pill.tsx'
import { Sparkles } from '@/ui/icons/icons.tsx'

/** Announces a planner that is not there yet. */
export const PlanWithAi = () => (
  <span title="An AI planner that breaks a goal into milestones is on its way.">
    <Button icon={Sparkles} disabled>
      Plan with AI
      <Pill>Soon</Pill>
    </Button>
  </span>
)
