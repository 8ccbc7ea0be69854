import { Component } from '@angular/core';

/** Who is on the call. */
@Component({
  selector: 'app-webphone-call-users',
  template: '',
})
export class WebphoneCallUsersComponent {}
