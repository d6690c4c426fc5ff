import { useMediaQuery } from '@/ui/page/useMediaQuery.ts'

/** Under 720 px the sidebar is a drawer and the header takes over some of its news. */
export const useNarrowWindow = (): boolean => useMediaQuery('(max-width: 719px)')
