import { snippetParts } from './snippets.ts'

/** The text with the first find marked. */
export function MarkedText({ text, query }: { readonly text: string; readonly query: string }) {
  const start = query ? text.toLowerCase().indexOf(query.toLowerCase()) : -1
  if (start < 0) return text
  const end = start + query.length
  return (
    <>
      {text.slice(0, start)}
      <mark>{text.slice(start, end)}</mark>
      {text.slice(end)}
    </>
  )
}

export function SnippetText({ text, query }: { readonly text: string; readonly query: string }) {
  const isFound = (address: string) => query !== '' && address.toLowerCase().includes(query.toLowerCase())
  return snippetParts(text).map((part, index) =>
    part.kind === 'address' && !isFound(part.address) ? (
      <span key={index} title={part.address}>
        {part.text}
      </span>
    ) : (
      <MarkedText key={index} text={part.kind === 'address' ? part.address : part.text} query={query} />
    ),
  )
}
