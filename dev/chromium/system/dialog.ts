import type { Dialog, MessageBoxOptions, MessageBoxSyncOptions } from 'electron';

/** Given before the question: the host waits for its answer without letting anything else happen. */
export const answers: string[] = [];
export const questions: { message: string; buttons: string[]; answer: string }[] = [];

/** Without an answer it is the cautious one. */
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
