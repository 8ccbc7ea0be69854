/*
 * These tests check which toasts appear for a failed request, from the error through
 * `handleErrorResponse` to `ToastNotificationsStore`. The table pairs a status and a response body
 * with the expected messages, in order. A separate test covers errors that aren't HTTP responses.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { SessionEndedError } from '../auth/session-ended.model';
import { ToastNotificationsStore } from '../toasts/toast-notifications.store';
import { BaseErrorHandler } from './base-error-handler';

/**
 * `handleErrorResponse` is protected in the base class, so this override makes it public for the
 * tests to call.
 */
class FeatureService extends BaseErrorHandler {
  override handleErrorResponse(error: unknown): void {
    super.handleErrorResponse(error);
  }
}
const general = 'Something went wrong. Please try again later or contact our support team.';
const access = 'This action cannot take place due to your account permissions';
/**
 * The empty message sits between two others to show that it is skipped without ending the list:
 * three errors give two toasts.
 */
const errors = [{ message: 'Login is taken' }, { message: '' }, { message: 'Extension is taken' }];

it.each([
  ['the message of an operation', 403, { status: 'fupd', message: 'Too late' }, ['Too late']],
  ['the message of an exception', 500, { message: 'Too late', details: '' }, ['Too late']],
  [
    'each error of an operation',
    400,
    { status: 'fupd', message: '', errors },
    ['Login is taken', 'Extension is taken'],
  ],
  [
    'a general text when the errors have no message',
    500,
    { status: 'fupd', errors: [{ message: '' }] },
    [general],
  ],
  [
    'a general text when the errors are not a list',
    400,
    { status: 400, errors: { Name: ['required'] } },
    [general],
  ],
  ['a text about missing permissions', 403, null, [access]],
  ['a general text for any other body', 500, 'Gateway down', [general]],
])('shows %s', (_, status, error, messages) => {
  // The base class calls `inject` in a field initializer, which throws outside an injection
  // context.
  const service = TestBed.runInInjectionContext(() => new FeatureService());
  service.handleErrorResponse(new HttpErrorResponse({ status, error }));
  const toasts = TestBed.inject(ToastNotificationsStore).getAll();
  expect(toasts.map(({ message }) => message)).toEqual(messages);
});

it('shows a general text for an error without a response, but nothing when the session has ended', () => {
  const service = TestBed.runInInjectionContext(() => new FeatureService());
  service.handleErrorResponse(new SessionEndedError());
  service.handleErrorResponse(new Error('x'));
  // The array must have exactly one element, so a toast for the ended session would fail the test.
  expect(TestBed.inject(ToastNotificationsStore).getAll()).toMatchObject([{ message: general }]);
});
