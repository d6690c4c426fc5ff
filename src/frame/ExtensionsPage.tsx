import { ComingLater } from '@/frame/ComingLater.tsx'

export function ExtensionsPage() {
  return <ComingLater id="extensions" />
}
