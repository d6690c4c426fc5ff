import { FlowerMark } from './FlowerMark.tsx'
import { speciesById } from './model/species.ts'
import { parseVaseId, rareTint } from './model/vases.ts'

/** The flower of a vase, in the colour in which it was picked. */
export function BouquetMark({ vaseId, size }: { readonly vaseId: string; readonly size?: number }) {
  const vase = parseVaseId(vaseId)
  const petal = vase && speciesById[vase.species]?.petal
  if (!petal) return null
  return (
    <FlowerMark
      species={vase.species}
      petal={vase.variant === 'rare' ? rareTint(petal) : petal}
      {...(size && { size })}
    />
  )
}
