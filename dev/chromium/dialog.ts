/*
 * Answers message boxes without showing any: each call takes the oldest prepared answer, or else
 * the label of the cancel button, and records the question for the view.
 */
import type { Dialog, MessageBoxSyncOptions } from 'electron';
import { addAct, addView } from './desktop.ts';

/** Answers that were given beforehand: the host asks while its process stands still. */
const answers: string[] = [];
const questions: { message: string; buttons: string[]; answer: string }[] = [];
addView('questions', () => questions);
addAct('answerNextQuestion', (button) => answers.push(button));

function ask({ message, buttons = ['OK'], cancelId = 0 }: MessageBoxSyncOptions): number {
  const answer = answers.shift() ?? buttons[cancelId] ?? '';
  questions.push({ message, buttons, answer });
  // The result is a position: with the buttons Stay and Leave, the answer Leave gives 1. A text
  // that matches no button gives -1.
  return buttons.indexOf(answer);
}

export const dialog = {
  showMessageBoxSync: (...values: [MessageBoxSyncOptions] | [object, MessageBoxSyncOptions]) =>
    ask(values[1] ?? (values[0] as MessageBoxSyncOptions)),
} satisfies Pick<Dialog, 'showMessageBoxSync'>;
