import react from '@vitejs/plugin-react'
import { fileURLToPath } from 'node:url'
import { defineConfig, type HtmlTagDescriptor, type Plugin } from 'vite'

const folder = (name: string) => fileURLToPath(new URL(name, import.meta.url))

/** The main window's code loads beside the entry that asks for it, not after it. */
function preloadMainWindow(): Plugin {
  return {
    name: 'preload-main-window',
    transformIndexHtml: {
      order: 'post',
      handler: (html, { bundle = {} }) => {
        const chunks = Object.values(bundle).filter((file) => file.type === 'chunk')
        const main = chunks.find((chunk) => chunk.facadeModuleId === folder('./src/frame/App.tsx'))
        const missing = (main ? [main.fileName, ...main.imports] : []).filter((name) => !html.includes(name))
        return missing.map((name): HtmlTagDescriptor => ({
          tag: 'link',
          attrs: { rel: 'modulepreload', crossorigin: true, href: `./${name}` },
          injectTo: 'head',
        }))
      },
    },
  }
}

export default defineConfig({
  plugins: [react(), preloadMainWindow()],
  base: './',
  resolve: { alias: { '@': folder('./src'), '@bridge': folder('./bridge') } },
  server: { port: 5199, strictPort: true, host: '127.0.0.1' },
  build: { outDir: 'dist', target: 'chrome120', chunkSizeWarningLimit: 1000 },
})
