import { booleanAttribute, Component, computed, input } from '@angular/core';
import type { CommunicationActor } from '@data/communications/communication-item.model';
import type { CallAction } from '@data/interactions/request.model';
import { UserIconComponent } from '@data/people/user-icon.component';
import { IconHeadsetComponent } from '@data/roles/icons/role-icons.component';
import {
  IconPhoneComponent,
  IconTeamComponent,
  IconTrashComponent,
} from '@ui-kit/icons/icons.component';
import { HoverMenuComponent } from '@ui-kit/menus/hover-menu.component';

/** If there are more people than this, the number of hidden people replaces the last avatar. */
const ACTORS_LIMIT = 3;

const headers: Record<CallAction, string> = {
  VoicemailListened: 'Listened by',
  Delete: 'Deleted by',
  CallAccepted: 'Accepted by',
  ConferenceCall: 'Conference',
};

/** Shows the avatars of the people who took part in a call, or who deleted its voicemail. */
@Component({
  selector: 'app-request-actors',
  imports: [
    HoverMenuComponent,
    IconHeadsetComponent,
    IconPhoneComponent,
    IconTeamComponent,
    IconTrashComponent,
    UserIconComponent,
  ],
  templateUrl: './request-actors.component.html',
  styleUrl: './request-actors.component.scss',
})
export class RequestActorsComponent {
  readonly actors = input<readonly CommunicationActor[]>([]);
  readonly action = input<CallAction>();
  /** If there are several people, shows only one avatar and the number of other people. */
  readonly singleActor = input(false, { transform: booleanAttribute });

  protected readonly header = computed(() => {
    const action = this.action();
    return action ? headers[action] : '';
  });
  protected readonly shownActors = computed(() => {
    const actors = this.actors();
    if (this.singleActor()) {
      const mainActor = actors.find(({ isMain }) => isMain) ?? actors[0];
      return mainActor ? [mainActor] : [];
    }
    return actors.length > ACTORS_LIMIT ? actors.slice(0, ACTORS_LIMIT - 1) : actors;
  });
  protected readonly hiddenCount = computed(() => this.actors().length - this.shownActors().length);
  protected readonly clients = computed(() => this.actors().filter(({ isClient }) => isClient));
  protected readonly users = computed(() => this.actors().filter(({ isClient }) => !isClient));
}
