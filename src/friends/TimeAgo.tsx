import { useNow } from '@/ui/page/useNow.ts'
import { groveTimeAgo } from './groveTimeAgo.ts'

/** Goes on counting: while the cloud is out of reach, nothing else draws the page again. */
export const TimeAgo = ({ time }: { readonly time: string }) => groveTimeAgo(time, useNow())
