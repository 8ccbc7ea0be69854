/*
 * Resolves one status, given directly or looked up by id in the catalog, and derives the title and
 * tooltip texts that subclasses show. The computed signals build on each other, so a change of an
 * input or the catalog reaches both texts.
 */
import { computed, Directive, inject, input } from '@angular/core';
import { escapeHtml } from '@ui-kit/markup/escape-html.model';
import { type InnerPresence, type MainStatus, statusTitle } from './main-status.model';
import { MainStatusesQuery } from './main-statuses.query';

/**
 * The inputs that the status badge and the status label share. Set either `status` or `statusId`.
 */
@Directive()
export abstract class ShownStatusDirective {
  readonly status = input<MainStatus | null>();
  readonly statusId = input<string | null>();
  readonly innerPresence = input<InnerPresence | null>();

  private readonly catalogStatus = inject(MainStatusesQuery).selectSignal((statuses) =>
    statuses.getEntity(this.statusId() ?? ''),
  );
  /**
   * A given `status` wins; the catalog entry counts only while `status` is null or undefined.
   */
  protected readonly shownStatus = computed(() => this.status() ?? this.catalogStatus());
  protected readonly title = computed(() => statusTitle(this.shownStatus(), this.innerPresence()));
  protected readonly tooltip = computed(() => escapeHtml(this.title()));
}
