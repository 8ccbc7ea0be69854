import { computed, Directive, inject, input } from '@angular/core';
import { escapeHtml } from '@ui-kit/markup/escape-html.model';
import { type InnerPresence, type MainStatus, statusTitle } from './main-status.model';
import { MainStatusesQuery } from './main-statuses.query';

/** The inputs of badge and label: a status itself, or the id of one in the catalog. */
@Directive()
export abstract class ShownStatusDirective {
  readonly status = input<MainStatus | null>();
  readonly statusId = input<string | null>();
  readonly innerPresence = input<InnerPresence | null>();

  private readonly foundStatus = inject(MainStatusesQuery).selectSignal((statuses) =>
    statuses.getEntity(this.statusId() ?? ''),
  );
  protected readonly shownStatus = computed(() => this.status() ?? this.foundStatus());
  protected readonly title = computed(() => statusTitle(this.shownStatus(), this.innerPresence()));
  protected readonly tooltip = computed(() => escapeHtml(this.title()));
}
