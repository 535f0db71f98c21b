import { BUILD, VERSION } from '../build';
import { book } from './book';
import { folder, modId } from './files';
import { redact } from './redact';

const OLDER_KEEP = 6000;

/** The last `max` characters, from the first whole line on. */
function tail(text: string, max: number): string {
  if (text.length <= max) return text;
  const cut = text.slice(-max);
  return cut.slice(cut.indexOf('\n') + 1);
}

function shortened(body: string, max: number): string {
  const older = body.slice(0, -max).split('\n');
  const trouble = tail(older.filter((line) => / (WARN|ERROR) /.test(line)).join('\n'), OLDER_KEEP);
  return [
    ...(trouble ? ['(older warnings and errors:)', trouble, ''] : []),
    '(older lines left out; the full log is in the files above)',
    tail(body, max),
  ].join('\n');
}

/** The whole log ready to paste; with `max`, its newest lines and the older warnings and errors. */
export function pasteText(max?: number): string {
  const body = (book.prevText && `${book.prevText}\n`) + book.lines.join('\n');
  return redact(
    [
      `Nimbla troubleshooting log (version ${VERSION}, build ${BUILD}, mod ${modId()})`,
      `Log files: ${folder()}`,
      '',
      max && body.length > max ? shortened(body, max) : body,
    ].join('\n'),
  );
}
