import { Outlet } from 'react-router-dom'

export function AppLayout() {
  return (
    <main>
      <Outlet />
    </main>
  )
}
