import { relative, sep } from 'node:path'

/** The floors of `src`, from the ground up; `*` stands for the features. Imports go down or stay on their floor. */
const floors = [
  ['dates', 'random'],
  ['platform'],
  ['sound'],
  ['ui'],
  ['store'],
  ['settings'],
  ['*'],
  ['frame'],
]

const floorOf = (folder) => {
  const floor = floors.findIndex((folders) => folders.includes(folder))
  return floor < 0 ? floors.findIndex(([folder]) => folder === '*') : floor
}

/** "src/tasks/today/x.ts" gives "tasks"; nothing for a file that stands in `src` itself or outside. */
const folderOf = (context) => {
  const [root, folder, ...rest] = relative(context.cwd, context.filename).split(sep)
  return root === 'src' && rest.length > 0 ? folder : undefined
}

const importsGoDown = {
  create(context) {
    const folder = folderOf(context)
    if (!folder) return {}
    const check = ({ source }) => {
      const target = /^@\/([^/]+)\//.exec(source?.value)?.[1]
      if (target && floorOf(target) > floorOf(folder))
        context.report({
          node: source,
          message: `src/${folder} stands below src/${target}, see docs/architecture.md.`,
        })
    }
    return {
      ImportDeclaration: check,
      ExportNamedDeclaration: check,
      ExportAllDeclaration: check,
      ImportExpression: check,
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

export default {
  meta: { name: 'house' },
  rules: { 'imports-go-down': importsGoDown, 'sql-in-services': sqlInServices },
}
