import { Component } from '@angular/core';
import { CommunicationThreadComponent } from './communication-thread/communication-thread.component';
import { ContactsListComponent } from './contacts-list/contacts-list.component';

/** The agent's workplace: whom the user talks to at the left, and what was said beside it. */
@Component({
  selector: 'app-agent',
  imports: [CommunicationThreadComponent, ContactsListComponent],
  template: `
    <app-contacts-list class="panel" />
    <app-communication-thread class="panel" />
  `,
  styleUrl: './agent.component.scss',
})
export class AgentComponent {}
