import styles from './menuTrigger.module.css'

/** The look of the small button that opens a menu. */
export const menuTrigger = styles.trigger!
