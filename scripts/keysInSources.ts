import { readdirSync, readFileSync } from 'node:fs';
import en from '#locales/en.ts';

/**
 * The keys that the client's sources name and the tables lack. A key with a part that is put in at run time
 * (`theme.${name}`), or only the beginning of one (`errors.screenSharing.`), is there when any key fits it.
 */
export function findUnknownKeys(): string[] {
  const known = pathsBelow(en);
  const isKnown = (key: string) => {
    if (!key.includes('${') && !key.endsWith('.')) return known.has(key);
    const fixedParts = key
      .replace(/\.$/, '.${}')
      .split(/\$\{[^}]*\}/)
      .map((part) => part.replaceAll('.', '\\.'));
    const pattern = new RegExp(`^${fixedParts.join('.+')}$`);
    return [...known].some((path) => pattern.test(path));
  };

  return sourceFiles().flatMap((file) =>
    keysIn(spellOutBeginnings(readFileSync(file, 'utf8')))
      .filter((key) => !isKnown(key))
      .map((key) => `${file} asks for the text ${key}, which is in no table.`),
  );
}

/** Names of events and messages that only look like keys. */
const noKeys = [
  'chat.isReady',
  'chat.messages',
  'chat.messages.response',
  'chat.setTimeLine',
  'chat.users',
  'chat.users.response',
  'onboarding.close',
  'onboarding.finish',
  'onboarding.start',
  'onboarding.start_survey',
  'onboarding.step.complete',
];

const groups = Object.keys(en).join('|');
const quotedKey = new RegExp(`(['"\`])((?:${groups})\\.(?:[\\w.]|\\$\\{[^{}]*\\})+)\\1`, 'g');

function keysIn(source: string) {
  return [...source.matchAll(quotedKey)].map(([, , key = '']) => key).filter((key) => !noKeys.includes(key));
}

/** A key may begin with a constant of its file: `${texts}.title`. */
function spellOutBeginnings(source: string) {
  return source.replace(/`\$\{(\w+)\}\./g, (beginning, name: string) => {
    const value = new RegExp(`^const ${name} = '([\\w.]+)';`, 'm').exec(source)?.[1];
    return value ? `\`${value}.` : beginning;
  });
}

function sourceFiles() {
  return readdirSync('client/src', { recursive: true, encoding: 'utf8' })
    .map((file) => `client/src/${file.replaceAll('\\', '/')}`)
    .filter((file) => /\.tsx?$/.test(file) && !/\.test\.tsx?$|\/locales\//.test(file));
}

/** Every text, every list and every object of texts. */
function pathsBelow(value: object, path = ''): Set<string> {
  return new Set(
    Object.entries(value).flatMap(([key, below]) => {
      const isText = typeof below === 'string' || Array.isArray(below);
      return isText ? [path + key] : [path + key, ...pathsBelow(below as object, `${path}${key}.`)];
    }),
  );
}
