import react from '@vitejs/plugin-react'
import { fileURLToPath } from 'node:url'
import { defineConfig } from 'vite'

const folder = (name: string) => fileURLToPath(new URL(name, import.meta.url))

export default defineConfig({
  plugins: [react()],
  base: './',
  resolve: { alias: { '@': folder('./src'), '@bridge': folder('./bridge') } },
  server: { port: 5199, strictPort: true, host: '127.0.0.1' },
  build: { outDir: 'dist', target: 'chrome120', chunkSizeWarningLimit: 900 },
})
