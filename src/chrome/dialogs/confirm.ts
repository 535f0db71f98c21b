import { setHint, syncPlaceholders } from '../../chatkit/thread/composer/hints';
import { $, setHidden, setNote } from '../../core/basics/dom';
import { fitField } from '../growing-fields';
import { takeBox } from '../keyboard';
import { isKey } from '../keyboard/boxes';
import { dialog, letBoxGo } from './dialog';

const INPUT_MAX = 40;

export interface ConfirmOptions {
  title?: string;
  msg?: string;
  /** An image for the round badge over the title. */
  icon?: string;
  yes?: string;
  /** Yes is red unless this is "primary". */
  tone?: 'primary' | 'danger';
  /** Gets the box's trimmed text when there is a box. */
  onYes?(value?: string): void;
  /** An alert with one button. */
  single?: boolean;
  no?: string;
  onNo?(): void;
  /** The words of a third button, which only closes. */
  stay?: string;
  input?: { max?: number; value?: string; placeholder?: string };
}

const confirm = dialog('confirm', 1.08, hideConfirm);
const box = () => $<HTMLTextAreaElement>('cf-input');

/** Any close drops it, so that a late tap cannot run an action. */
let asked: ConfirmOptions | null = null;

export const confirmShowing = confirm.showing;
/** The open one asks for words, which would be lost with it. */
export const confirmHasBox = (): boolean => Boolean(asked?.input);

function drawIcon(icon: string | undefined): void {
  if (icon) $('cf-icon-img').setAttribute('src', icon);
  setHidden($('cf-icon'), !icon);
  $('cf-card').classList.toggle('has-icon', Boolean(icon));
}

function drawButtons({ yes, tone, single, no, stay }: ConfirmOptions): void {
  $('cf-yes').textContent = yes || 'Clear';
  $('cf-yes').className = `cf-btn ${tone === 'primary' ? 'primary' : 'danger'}`;
  setNote('cf-no', no || 'Cancel');
  setHidden($('cf-no'), Boolean(single));
  $('cf-no').classList.toggle('mid', Boolean(stay));
  setNote('cf-stay', stay ?? '');
}

function drawInput(input: ConfirmOptions['input']): void {
  setHidden($('cf-input-row'), !input);
  if (!input) return;
  box().maxLength = input.max || INPUT_MAX;
  box().value = input.value ?? '';
  setHint(box(), input.placeholder ?? '');
  syncPlaceholders();
}

function takeKeyboard(): void {
  if (!asked?.input) return;
  takeBox(box(), 'dialog');
  box().select();
}

/** Opens the alert card, in place of one that is open. */
export function askConfirm(options: ConfirmOptions = {}): void {
  if (!options.input) letBoxGo(box());
  drawIcon(options.icon);
  $('cf-title').textContent = options.title || 'Are you sure?';
  setNote('cf-msg', options.msg ?? '');
  drawButtons(options);
  drawInput(options.input);
  asked = options;
  // The tap that opened it has to end first, or it takes the focus away again.
  if (options.input) setTimeout(takeKeyboard, 0);
  confirm.open();
  fitField(box());
}

/** Closes it without running any action. */
export function hideConfirm(instant = false): void {
  asked = null;
  letBoxGo(box());
  confirm.close(instant);
}

function pressYes(): void {
  const { onYes, input } = asked ?? {};
  const value = input && box().value.trim();
  hideConfirm();
  onYes?.(value);
}

function pressNo(): void {
  const onNo = asked?.onNo;
  hideConfirm();
  onNo?.();
}

function onKey(event: KeyboardEvent): void {
  const enter = isKey(event, 'Enter');
  // While a Korean or Japanese word is composed, the key is for that word.
  if (event.isComposing || (!enter && !isKey(event, 'Escape'))) return;
  event.preventDefault();
  if (enter) pressYes();
  else hideConfirm();
}

export function installConfirm(): void {
  $('cf-yes').addEventListener('click', pressYes);
  $('cf-no').addEventListener('click', pressNo);
  $('cf-stay').addEventListener('click', () => hideConfirm());
  confirm.onTapOutside(hideConfirm);
  box().addEventListener('keydown', onKey);
}
