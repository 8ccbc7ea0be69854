import type { Dialog, MessageBoxOptions, MessageBoxSyncOptions } from 'electron';

/**
 * The buttons to click in the next dialogs. Tests set them before a dialog opens, because the host
 * can't receive messages while it waits for the answer.
 */
export const answers: string[] = [];
export const questions: { message: string; buttons: string[]; answer: string }[] = [];

/**
 * Simulates a dialog. Returns the index of the button that the test has chosen. By default, this is
 * the cancel button.
 */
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
