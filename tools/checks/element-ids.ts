import { type ESTree, parseSync, Visitor } from 'vite';
import { filesOf, lineAt, nameOf, type Sources } from './sources';

/** A value, and where it goes: `setNote#0` is that function's first argument. */
interface Flow {
  file: string;
  into: string;
  /** The texts that it can be, as far as they are written out. */
  texts: { text: string; offset: number }[];
  /** The parameter that it came in by, named like `into`. */
  from?: string;
}

const LOOKS_UP = '.getElementById#0';
const ASSIGNS = '.id';
const ID_ATTRIBUTE = /\sid="([^"]+)"/g;

function textsOf(node: ESTree.Node | null): Flow['texts'] {
  switch (node?.type) {
    case 'Literal':
      return typeof node.value === 'string' ? [{ text: node.value, offset: node.start }] : [];
    case 'ConditionalExpression':
      return [node.consequent, node.alternate].flatMap(textsOf);
    case 'ArrayExpression':
      return node.elements.flatMap(textsOf);
    case 'TSAsExpression':
      return textsOf(node.expression);
    default:
      return [];
  }
}

const memberOf = (node: ESTree.Node): string | undefined =>
  node.type === 'MemberExpression' && node.property.type === 'Identifier'
    ? `.${node.property.name}`
    : undefined;

function flowsOf(file: string, text: string): Flow[] {
  const { program, module } = parseSync(file, text);
  const imported = module.staticImports.flatMap(({ entries }) => entries.map((one) => one.localName.value));
  const exported = module.staticExports.flatMap(({ entries }) => entries.map((one) => one.localName.name));
  const shared = new Set([...imported, ...exported]);
  const slot = (name: string, at: number) => `${shared.has(name) ? '' : `${file} `}${name}#${at}`;

  const flows: Flow[] = [];
  /** Parameters and loop variables. Outer ones are visited first, so the last that fits is the one in force. */
  const variables: ({ name: string; scope: ESTree.Span } & Pick<Flow, 'texts' | 'from'>)[] = [];
  const functionNames = new Map<ESTree.Node | null, string>();

  function enterFunction(scope: ESTree.Function | ESTree.ArrowFunctionExpression): void {
    const name = scope.id?.name ?? functionNames.get(scope);
    scope.params.forEach((param, at) => {
      if (param.type !== 'Identifier') return;
      variables.push({ name: param.name, scope, texts: [], from: name && slot(name, at) });
    });
  }

  function flow(value: ESTree.Node, into: string): void {
    const [variable] = variables
      .filter(({ name }) => value.type === 'Identifier' && value.name === name)
      .filter(({ scope }) => scope.start <= value.start && value.end <= scope.end)
      .slice(-1);
    flows.push({ file, into, texts: variable?.texts ?? textsOf(value), from: variable?.from });
  }

  new Visitor({
    VariableDeclarator({ id, init }) {
      if (id.type === 'Identifier') functionNames.set(init, id.name);
    },
    FunctionDeclaration: enterFunction,
    ArrowFunctionExpression: enterFunction,
    ForOfStatement(scope) {
      const id = scope.left.type === 'VariableDeclaration' ? scope.left.declarations[0]?.id : undefined;
      if (id?.type === 'Identifier') variables.push({ name: id.name, scope, texts: textsOf(scope.right) });
    },
    CallExpression({ callee, arguments: values }) {
      values.forEach((value, at) => {
        flow(value, callee.type === 'Identifier' ? slot(callee.name, at) : `${memberOf(callee)}#${at}`);
      });
    },
    AssignmentExpression({ left, right }) {
      if (memberOf(left) === ASSIGNS) flow(right, ASSIGNS);
    },
  }).visit(program);
  return flows;
}

/** The flows that arrive at `end`, through however many helpers pass their parameter on. */
function arrivingAt(end: string, flows: Flow[]): Flow[] {
  const slots = new Set([end]);
  for (const slot of slots) for (const { into, from } of flows) if (into === slot && from) slots.add(from);
  return flows.filter(({ into }) => slots.has(into));
}

/**
 * One message for each written-out id that is looked up, though no markup has it and no code assigns it. Helpers
 * that take an id, such as `$`, are found by following their parameters, so there is no list of them to keep.
 */
export function unknownIds(sources: Sources): string[] {
  const flows = filesOf(sources, '.ts').flatMap(([file, text]) => flowsOf(file, text));
  const known = new Set([
    ...filesOf(sources, '.html').flatMap(([, html]) => [...html.matchAll(ID_ATTRIBUTE)].map(([, id]) => id)),
    ...arrivingAt(ASSIGNS, flows).flatMap(({ texts }) => texts.map(({ text }) => text)),
  ]);
  const messages = arrivingAt(LOOKS_UP, flows).flatMap(({ file, texts }) =>
    texts
      .filter(({ text }) => text && !known.has(text))
      .map(({ text, offset }) => {
        const line = lineAt(sources[file] ?? '', offset);
        return `${nameOf({ file, line })} looks for the element "${text}", which no page has.`;
      }),
  );
  return [...new Set(messages)];
}
