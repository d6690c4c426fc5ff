/** One cell further, as an arrow key asks: left and right along x, up and down along z. */
export type Step = 'left' | 'right' | 'up' | 'down'

export const arrowSteps: Readonly<Partial<Record<string, Step>>> = {
  ArrowLeft: 'left',
  ArrowRight: 'right',
  ArrowUp: 'up',
  ArrowDown: 'down',
}

export const stepFrom = ({ x, z }: { readonly x: number; readonly z: number }, step: Step) => ({
  x: x + (step === 'right' ? 1 : 0) - (step === 'left' ? 1 : 0),
  z: z + (step === 'down' ? 1 : 0) - (step === 'up' ? 1 : 0),
})
