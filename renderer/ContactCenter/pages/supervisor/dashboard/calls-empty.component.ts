/*
 * Shows a static placeholder with a picture and a hint, and has no inputs or logic.
 */
import { Component } from '@angular/core';

@Component({
  selector: 'app-calls-empty',
  template: `
    <img src="assets/images/art/no-live-calls.svg" alt="" width="240" height="148" />
    <h3>Real-time calls</h3>
    <p>You'll see all real-time calls here</p>
  `,
  styleUrl: './empty-calls.scss',
})
export class CallsEmptyComponent {}
