import { useState } from 'react'
import { Outlet } from 'react-router-dom'
import { HeaderBar, type Notifications } from './HeaderBar.tsx'
import styles from './AppLayout.module.css'
import { Sidebar } from './sidebar/Sidebar.tsx'

const nothing = () => {}
const notifications: Notifications = {
  tasks: [],
  messages: [],
  enabled: true,
  onDismissMessage: nothing,
  onClearMessages: nothing,
  onOpenTasks: nothing,
  onOpenSettings: nothing,
  grove: null,
  calm: false,
}

export function AppLayout() {
  const [drawerOpen, setDrawerOpen] = useState(false)
  const [scrolled, setScrolled] = useState(false)
  return (
    <div className={styles.frame}>
      <Sidebar drawerOpen={drawerOpen} onDrawerChange={setDrawerOpen} />
      <div className={styles.column}>
        <HeaderBar
          scrolled={scrolled}
          isRescueMode={false}
          showAppreciation={false}
          appreciationMessage=""
          onOpenDrawer={() => setDrawerOpen(true)}
          notifications={notifications}
          sessionChip={null}
        />
        <main className={styles.page} onScroll={(event) => setScrolled(event.currentTarget.scrollTop > 4)}>
          <Outlet />
        </main>
      </div>
    </div>
  )
}
