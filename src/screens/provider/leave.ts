import { askConfirm } from '../../chrome/dialogs/confirm';
import { tour } from '../../chrome/tour';

interface Form {
  dirty(): boolean;
  /** Calls `go` once the form is saved. */
  save(go: () => void): void;
  discard(): void;
}

/** A screen's `leaveAsk` for a provider form, which alone among the settings has a Save button. */
export const askBeforeLeaving =
  (form: Form) =>
  (go: () => void): boolean => {
    if (tour.active() || !form.dirty()) return false;
    askConfirm({
      title: 'Save your AI settings?',
      msg: 'You changed them but haven’t saved. Until you do, Nimbla keeps using the settings saved before.',
      yes: 'Save',
      tone: 'primary',
      no: 'Don’t save',
      stay: 'Stay',
      onYes: () => form.save(go),
      onNo() {
        form.discard();
        go();
      },
    });
    return true;
  };
