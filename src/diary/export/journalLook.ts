/** Rows of 30 px: the height of a line of text, and the distance of the ruled lines. */
export const journalCss = `
.page{background:#fdf9f0}
.page.entry::before{position:absolute;top:0;bottom:0;left:22mm;border-left:1px solid #eeb0a6;content:""}
.pg-in{left:28mm;top:22mm;width:166mm;height:960px;font-size:14px;line-height:30px}
.pg-no{right:16mm;bottom:13mm;color:#9a8f80;font-family:Caveat,cursive;font-size:20px}
.dh{position:relative}
.dh .dh-date{height:60px;padding-right:64px;overflow:hidden;color:#5b4636;font:700 34px/60px Caveat,cursive;white-space:nowrap}
.dh-mood{position:absolute;top:4px;right:0;width:50px;height:50px;transform:rotate(6deg)}
.dh-title{color:#2b2723;font:700 26px/30px Caveat,cursive}
.dh-prompt{color:#7a6a5a;font-style:italic}
.dh-meta{color:#8a7d6e;font-size:11.5px;line-height:30px}
.fl-body :is(p,li,blockquote,pre,h1,h2,h3,div){line-height:30px}
.fl-body :is(h1,h2,h3){font-size:16px;font-weight:700}
.fl-body blockquote{padding-inline-start:11px;border-inline-start:3px solid #e6d6bf;color:#6b5f52}
.fl-body pre,.fl-body code{font-size:12px}
.fl-body img{padding:4px 0}
.fl-body hr{height:30px;margin:0;border:0;background:linear-gradient(90deg,#cbb9a0 60%,transparent 0) 0 50%/12px 1px repeat-x}
.fl-body mark{background:#fff0b3}
.stk{position:absolute}
.stk svg,.stk img,.dh-mood svg{display:block;width:100%;height:100%;max-height:none;padding:0;object-fit:contain}
.stk:not(.ph) svg{filter:drop-shadow(0 0 1px #fff) drop-shadow(0 0 1px #fff) drop-shadow(0 1px 2px rgb(60 40 20/.3))}
.stk .em{display:grid;place-items:center;width:100%;height:100%;font-family:"Segoe UI Emoji","Apple Color Emoji","Noto Color Emoji",sans-serif;line-height:1}
.cover .pg-in{left:0;top:0;width:210mm;height:296.6mm}
.cv{position:relative;display:flex;flex-direction:column;align-items:center;height:296.6mm;padding-top:62mm;background:linear-gradient(#fff6e4,#fbe6cf)}
.cv::after{position:absolute;inset:14mm;border:1px solid #d9b48f;border-radius:6mm;content:""}
.cv h1{color:#5b4636;font:700 96px/1.05 Caveat,cursive}
.cv .by{margin-top:4px;color:#8a6a4f;font:400 32px/1.3 Caveat,cursive}
.cv .rng{margin-top:16mm;color:#8a6a4f;font-size:12px;font-variant-caps:all-small-caps;letter-spacing:.12em;font-size:16px}
.cv .art{position:absolute;right:30mm;bottom:38mm;left:30mm}
.cv .art svg{display:block;width:100%}
.plain .page{background:#fff}
.plain .page.entry::before{display:none}
.plain .cv{background:#fff}
.plain .cv::after{border-color:#c9c9c9}
`

const sparkle = (x: number, y: number, r: number, fill: string) =>
  `<path d="M${x} ${y - r}q${r * 0.16} ${r * 0.84} ${r} ${r}q${-r * 0.84} ${r * 0.16} ${-r} ${r}q${-r * 0.16} ${-r * 0.84} ${-r} ${-r}q${r * 0.84} ${-r * 0.16} ${r} ${-r}z" fill="${fill}"/>`

/** A sprout between two hills under a low sun. */
export const coverArt = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 400 200" aria-hidden="true"><g stroke="#5b4636" stroke-width="2.5" stroke-linejoin="round" stroke-linecap="round"><circle cx="322" cy="52" r="26" fill="#fbe3a0"/><path d="M180 198C230 118 320 104 398 150V198z" fill="#b9d99b"/><path d="M2 198V146C70 104 190 120 262 198z" fill="#94c283"/><path d="M200 152V92" fill="none"/><path d="M199 108C168 110 152 92 150 66c28-2 48 14 49 42z" fill="#8fc77f"/><path d="M201 96c0-26 16-42 44-42 0 26-16 43-44 42z" fill="#bfe0a0"/>${sparkle(88, 56, 13, '#ffd667')}${sparkle(128, 26, 8, '#a9d9f7')}${sparkle(270, 24, 9, '#f7a6bf')}</g></svg>`
