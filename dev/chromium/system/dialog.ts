import type { Dialog, MessageBoxOptions, MessageBoxSyncOptions } from 'electron';

/** Set before the dialog opens, since the host waits for it synchronously. */
export const answers: string[] = [];
export const questions: { message: string; buttons: string[]; answer: string }[] = [];

/** Defaults to the cautious button. */
function ask({ message, buttons = ['OK'], cancelId = 0 }: MessageBoxSyncOptions): number {
  const answer = answers.shift() ?? buttons[cancelId] ?? '';
  questions.push({ message, buttons, answer });
  return buttons.indexOf(answer);
}

export const dialog = {
  showMessageBoxSync: (...values: [MessageBoxSyncOptions] | [object, MessageBoxSyncOptions]) =>
    ask(values.length === 1 ? values[0] : values[1]),
  showMessageBox: async (...values: [MessageBoxOptions] | [object, MessageBoxOptions]) => ({
    response: ask(values.length === 1 ? values[0] : values[1]),
    checkboxChecked: false,
  }),
} satisfies Pick<Dialog, 'showMessageBoxSync' | 'showMessageBox'>;
