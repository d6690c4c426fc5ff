/*
 * Offers the accent presets as one radio group, plus a tile for a colour of the user's own. The
 * chosen accent lives with the parent and changes through onPick: a preset sends its id alone, the
 * own colour sends customAccentId with the hex. Only the own-colour tile holds state, a draft that
 * may be unfinished while the user types.
 */
import { useId, useState, type CSSProperties } from 'react'
import { Check, Plus } from '@/ui/icons/icons.tsx'
import { Pill } from '@/ui/controls/Pill.tsx'
import styles from './AccentPicker.module.css'
import { AccentPreview } from './AccentPreview.tsx'
import { accentPresets, clampAccentLuminance, customAccentId, inkOn, isHexColor } from '../accents.ts'

type AccentPickerProps = {
  /** The id of a preset, or "custom". */
  readonly accent: string
  readonly customAccent: string
  readonly onPick: (id: string, color?: string) => void
}

/**
 * Both stops sit at 60%, which gives a sharp edge between the colours instead of a blend. The
 * check mark's ink is chosen against primary, the larger part.
 */
const swatchStyle = (primary: string, secondary: string): CSSProperties => ({
  color: inkOn(primary),
  background: `linear-gradient(135deg, ${primary} 60%, ${secondary} 60%)`,
})

export function AccentPicker({ accent, customAccent, onPick }: AccentPickerProps) {
  // A shared name makes the radios one group for the arrow keys, and useId keeps two pickers on a
  // page apart.
  const name = useId()
  return (
    <div className={`column ${styles.picker}`}>
      <div role="radiogroup" aria-label="Accent theme" className={styles.tiles}>
        {accentPresets.map(({ id, name: title, vibe, primary, secondary }) => (
          <label key={id} className={`pressable ${styles.tile}`} title={vibe}>
            <input
              type="radio"
              name={name}
              className="visually-hidden"
              checked={accent === id}
              onChange={() => onPick(id)}
            />
            <span className={`centred ${styles.swatch}`} style={swatchStyle(primary, secondary)}>
              {accent === id && <Check size={16} />}
            </span>
            <span className={`grow ${styles.words}`}>
              <span className={`row name ${styles.title}`}>{title}</span>
              <span className={`caption ${styles.vibe}`}>{vibe}</span>
            </span>
          </label>
        ))}
        <OwnColorTile isOn={accent === customAccentId} customAccent={customAccent} onPick={onPick} />
        <div className={styles.tile} data-unavailable>
          <span className={`centred ${styles.swatch}`}>
            <Plus size={16} />
          </span>
          <span className={`grow ${styles.words}`}>
            <span className={`row name ${styles.title}`}>
              More themes <Pill>Soon</Pill>
            </span>
            <span className={`caption ${styles.vibe}`}>
              Full looks with their own backgrounds and sounds.
            </span>
          </span>
        </div>
      </div>
      <AccentPreview />
    </div>
  )
}

type OwnColorTileProps = Pick<AccentPickerProps, 'customAccent' | 'onPick'> & { readonly isOn: boolean }

/** No radio itself: the colour is chosen by using one of its two fields. */
function OwnColorTile({ isOn, customAccent, onPick }: OwnColorTileProps) {
  // Remembers which customAccent the draft was last taken from, so that a change from outside can
  // be told from the user's typing.
  const [stored, setStored] = useState(customAccent)
  const [edited, setEdited] = useState(customAccent)
  // Setting state during render makes React render again at once, without first showing the old
  // draft. The condition ends the loop, as stored then equals the prop.
  if (stored !== customAccent) {
    setStored(customAccent)
    setEdited(customAccent)
  }
  // While the draft is not a valid hex colour, the swatch falls back to the last customAccent.
  const shown = isHexColor(edited) ? clampAccentLuminance(edited) : { hex: customAccent, adjusted: false }

  const edit = (color: string) => {
    setEdited(color)
    // An unfinished draft stays in the field and is not reported. A valid one goes out as entered;
    // the adjusted hex only colours this swatch.
    if (isHexColor(color)) onPick(customAccentId, color)
  }

  return (
    <div className={styles.tile} data-own data-on={isOn || undefined}>
      <label
        className={`centred ${styles.swatch}`}
        data-rainbow={!isOn || undefined}
        style={isOn ? { color: inkOn(shown.hex), background: shown.hex } : undefined}
      >
        <input
          type="color"
          aria-label="Pick a color"
          className={styles.colorInput}
          value={isHexColor(edited) ? edited : '#4988c4'}
          onChange={(event) => edit(event.target.value)}
        />
        {isOn && <Check size={16} />}
      </label>
      <span className={`grow ${styles.words}`}>
        <span className={`row name ${styles.title}`}>Your own color</span>
        <input
          type="text"
          autoComplete="off"
          aria-label="Hex color"
          maxLength={7}
          spellCheck={false}
          className={styles.hex}
          value={edited}
          onChange={(event) => {
            const text = event.target.value
            // Typing ff8800 without the sign becomes #ff8800, and emptying the field leaves a lone
            // '#'.
            edit(text.startsWith('#') ? text : `#${text}`)
          }}
        />
        {isOn && shown.adjusted && (
          <span className={`caption ${styles.vibe}`}>Adjusted a little so text stays readable.</span>
        )}
      </span>
    </div>
  )
}
