import { useState } from 'react'
import { Section } from '@/ui/controls/Card.tsx'
import { ShieldCheck } from '@/ui/icons/icons.tsx'
import { PageHeader } from '@/ui/page/PageHeader.tsx'
import { ExtensionCard } from './ExtensionCard.tsx'
import { extensionCatalog, extensionsById, extensionShelves } from './extensionCatalog.ts'
import { ExtensionSheet } from './ExtensionSheet.tsx'
import styles from './ExtensionsPage.module.css'
import { IdeaBox } from './IdeaBox.tsx'
import { useExtensionWishes } from './useExtensionWishes.ts'

/** A look at add-ons that are planned. Nothing here installs or runs anything. */
export function ExtensionsPage() {
  const { interest, ideas, error, toggle, addIdea, removeIdea } = useExtensionWishes()
  const [openId, setOpenId] = useState<string | null>(null)
  const marked = extensionCatalog.filter(({ id }) => interest[id]).length

  return (
    <div className={styles.page}>
      <PageHeader
        title="Make Pellmora yours."
        note={
          <>
            <p>Add the tools your life needs, and nothing else. Extensions are coming soon.</p>
            <p aria-live="polite" className={styles.thanks}>
              {marked > 0 &&
                `You'd use ${marked} of ${extensionCatalog.length}. Thank you, that helps us decide what to build first.`}
            </p>
          </>
        }
      />
      {extensionShelves.map((shelf) => (
        <Section key={shelf.id} title={shelf.label} description={shelf.blurb}>
          <div className={styles.shelf}>
            {extensionCatalog
              .filter((ext) => ext.shelf === shelf.id)
              .map((ext) => (
                <ExtensionCard
                  key={ext.id}
                  ext={ext}
                  interested={Boolean(interest[ext.id])}
                  onToggle={toggle}
                  onOpen={({ id }) => setOpenId(id)}
                />
              ))}
          </div>
        </Section>
      ))}
      <IdeaBox ideas={ideas} error={error} onAdd={addIdea} onRemove={removeIdea} />
      <p className={`row hint ${styles.promise}`}>
        <ShieldCheck size={16} />
        Extensions will run inside Pellmora, work offline, and never see your diary unless you allow it.
      </p>
      <ExtensionSheet
        ext={extensionsById.get(openId ?? '')}
        interested={Boolean(openId && interest[openId])}
        onToggle={toggle}
        onClose={() => setOpenId(null)}
      />
    </div>
  )
}
