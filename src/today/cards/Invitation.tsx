import type { ReactNode } from 'react'
import { Link } from 'react-router-dom'
import styles from './Invitation.module.css'

/** What a card says while it has nothing to show: a picture of what could be here, and the way to it. */
export const Invitation = ({
  picture,
  children,
}: {
  readonly picture: ReactNode
  readonly children: ReactNode
}) => (
  <div className={`row ${styles.invitation}`}>
    <span className={`centred ${styles.picture}`}>{picture}</span>
    <p>{children}</p>
  </div>
)

export const TextLink = ({ to, children }: { readonly to: string; readonly children: ReactNode }) => (
  <Link to={to} className={styles.link}>
    {children}
  </Link>
)
