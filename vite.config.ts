import react from '@vitejs/plugin-react'
import { fileURLToPath } from 'node:url'
import { defineConfig, type HtmlTagDescriptor, type Plugin } from 'vite'

const folder = (name: string) => fileURLToPath(new URL(name, import.meta.url))

type Chunk = { readonly fileName: string; readonly imports: readonly string[] } & {
  readonly viteMetadata?: { readonly importedCss: ReadonlySet<string> } | undefined
}

/** What the main window needs loads beside the entry that asks for it, not after it. */
function preloadMainWindow(): Plugin {
  return {
    name: 'preload-main-window',
    transformIndexHtml: {
      order: 'post',
      handler: (html, { bundle = {} }) => {
        const chunks = Object.values(bundle).filter((file) => file.type === 'chunk')
        const main = chunks.find((chunk) => chunk.facadeModuleId === folder('./src/frame/App.tsx'))
        const scripts = new Set<string>()
        /** What is imported comes first, so that its styles can be overruled. */
        const styles = new Set<string>()
        const collect = (chunk: Chunk | undefined) => {
          if (!chunk || scripts.has(chunk.fileName)) return
          scripts.add(chunk.fileName)
          for (const name of chunk.imports) collect(chunks.find(({ fileName }) => fileName === name))
          for (const name of chunk.viteMetadata?.importedCss ?? []) styles.add(name)
        }
        collect(main)
        const link = (href: string, rel: string, more = {}): HtmlTagDescriptor => ({
          tag: 'link',
          attrs: { rel, crossorigin: true, href: `./${href}`, ...more },
          injectTo: 'head',
        })
        // Otherwise asked for by the first words, which then change their look and their width.
        const fonts = Object.keys(bundle).filter((name) => /(jakarta-sans|grotesk)-latin-wght/.test(name))
        const missing = (names: ReadonlySet<string>) => [...names].filter((name) => !html.includes(name))
        return [
          ...missing(scripts).map((name) => link(name, 'modulepreload')),
          ...missing(styles).map((name) => link(name, 'stylesheet')),
          ...fonts.map((name) => link(name, 'preload', { as: 'font', type: 'font/woff2' })),
        ]
      },
    },
  }
}

export default defineConfig({
  plugins: [react(), preloadMainWindow()],
  base: './',
  resolve: { alias: { '@': folder('./src'), '@bridge': folder('./bridge') } },
  server: {
    port: 5199,
    strictPort: true,
    host: '127.0.0.1',
    watch: { ignored: ['**/cloud/data/**'] },
  },
  build: { outDir: 'dist', target: 'chrome120', chunkSizeWarningLimit: 1000 },
})
