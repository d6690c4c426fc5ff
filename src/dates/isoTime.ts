export { parseDateValue as readIsoTime } from './dates.ts'
