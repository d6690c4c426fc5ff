import { metaValue } from '@/store/metaValue.ts'
import { unkeptCodeKey } from '../vaultRowService.ts'

/** The `salt_rec` of a vault whose recovery code the user has not confirmed; empty for none. */
export const unkeptCode = metaValue(unkeptCodeKey, (stored) => (typeof stored === 'string' ? stored : ''))
