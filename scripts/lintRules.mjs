import { dirname, join, relative, sep } from 'node:path'

/** The floors of `src`, from the ground up. Imports go down; each feature names its own floor here. */
const floors = [
  'dates',
  'random',
  'platform',
  'sound',
  'ui',
  'store',
  'settings',
  'history',
  'account',
  'friends',
  'timer',
  'tasks',
  'goals',
  'habits',
  'notes',
  'calendar',
  'rewards',
  'garden',
  'focus',
  'diary',
  'wellness',
  'today',
  'momentum',
  'grove',
  'profile',
  'frame',
]

/** "src/tasks/today/x.ts" gives "tasks"; nothing for a file that stands in `src` itself or outside. */
const folderOf = ({ cwd, filename }) => {
  const [root, folder, ...rest] = relative(cwd, filename).split(sep)
  return root === 'src' && rest.length > 0 ? folder : undefined
}

const importsGoDown = {
  create(context) {
    const folder = folderOf(context)
    if (!folder) return {}
    const floor = floors.indexOf(folder)
    const report = (node, message) =>
      context.report({ node, message: `${message}, see docs/architecture.md.` })
    const check = ({ source }) => {
      const [, start, rest] = /^(@|\.\.?)(\/.+)/.exec(source?.value) ?? []
      if (!start) return
      const from = start === '@' ? join(context.cwd, 'src') : join(dirname(context.filename), start)
      const target = folderOf({ cwd: context.cwd, filename: join(from, rest) })
      if (target && floors.indexOf(target) > floor) report(source, `src/${folder} stands below src/${target}`)
    }
    return {
      Program: (node) => floor < 0 && report(node, `src/${folder} has no floor in scripts/lintRules.mjs`),
      ImportDeclaration: check,
      ExportNamedDeclaration: check,
      ExportAllDeclaration: check,
      ImportExpression: check,
      TSImportType: check,
    }
  },
}

const statement = /^\s*(SELECT\s.*\sFROM|INSERT\s.*INTO|UPDATE\s.*\sSET|DELETE\sFROM)\s/is

const sqlInServices = {
  create(context) {
    const folder = folderOf(context)
    if (!folder || ['platform', 'store'].includes(folder) || context.filename.endsWith('Service.ts'))
      return {}
    const check = (node, text) => {
      if (statement.test(text)) context.report({ node, message: 'SQL stands in *Service.ts files.' })
    }
    return {
      Literal: (node) => typeof node.value === 'string' && check(node, node.value),
      TemplateLiteral: (node) => check(node, node.quasis.map(({ value }) => value.raw).join('x')),
    }
  },
}

const wordless = ['checkbox', 'color', 'file', 'password', 'radio', 'range']

/** The browser writes what stands in a field into its session files, readable, unless the field forbids it. */
const fieldsKeepSilent = {
  create(context) {
    const valueOf = ({ attributes }, name) =>
      attributes.find((attribute) => attribute.name?.name === name)?.value ?? undefined
    return {
      JSXOpeningElement(node) {
        if (!['input', 'textarea'].includes(node.name.name) || valueOf(node, 'autoComplete')) return
        if (!wordless.includes(valueOf(node, 'type')?.value))
          context.report({ node, message: 'A field for words says autoComplete, mostly "off".' })
      },
    }
  },
}

export default {
  meta: { name: 'house' },
  rules: {
    'imports-go-down': importsGoDown,
    'sql-in-services': sqlInServices,
    'fields-keep-silent': fieldsKeepSilent,
  },
}
