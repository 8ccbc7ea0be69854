/*
 * Connects the images of a message to the gallery and to two ways of downloading them. `open`
 * gives the gallery a list of images and a callback, which receives an option and an index and
 * then either navigates to one file or requests an archive for the whole message. Analytics events
 * are sent only once a download has started or succeeded. A failed archive is reported both in the
 * gallery and in a toast.
 */
import { inject, Service } from '@angular/core';
import { AnalyticsScreenName } from '@core/analytics/analytics-names.model';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { toLoggedError } from '@core/http/logged-error.model';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { navigateToUrl } from '@core/utils/navigate-to-url';
import type {
  CommunicationAttachment,
  CommunicationItem,
} from '@data/communications/communication-item.model';
import { MessagesController } from '@data/messages/messages.controller';
import { DownloadOption } from '../gallery/gallery.model';
import { GalleryService } from '../gallery/gallery.service';
import { getArchiveName, getOpenImages } from './communication-item.model';

/** Opens the images of a message in the gallery, and lets the user download them there. */
@Service()
export class RequestImagesService {
  private readonly analyticsService = inject(AnalyticsService);
  private readonly galleryService = inject(GalleryService);
  private readonly messagesController = inject(MessagesController);
  private readonly toast = inject(ToastNotificationsService);

  /** Opens the clicked image, unless it has expired. */
  open(request: CommunicationItem, image: CommunicationAttachment): void {
    const images = getOpenImages(request);
    const clickedIndex = images.indexOf(image);
    // `indexOf` compares by reference, so callers must pass the same attachment object that
    // `getOpenImages` returns, not a copy of it.
    if (clickedIndex === -1) return;
    // The index counts within `images`, the array given to the gallery, so 1 means `images[1]`,
    // not necessarily the second attachment of the request.
    const download = (option: DownloadOption, visibleIndex: number) => {
      if (option === DownloadOption.All) void this.downloadAll(request);
      else this.downloadImage(images[visibleIndex]);
    };
    this.galleryService.showImageInGallery(images, clickedIndex, { allowDownload: true, download });
  }

  private downloadImage(image: CommunicationAttachment | undefined): void {
    const hasStarted = navigateToUrl(image?.fileUrl);
    if (hasStarted) this.sendEvent('Download');
  }

  /**
   * Handles its own errors, because `open` starts it with `void` and doesn't wait for the result.
   */
  private async downloadAll(request: CommunicationItem): Promise<void> {
    try {
      const name = getArchiveName(request);
      await this.messagesController.downloadAttachments(request.requestGuid, name, 'images');
      this.sendEvent('Download_All');
    } catch (error) {
      console.error('[RequestImagesService.downloadAll]:', toLoggedError(error));
      // The error stays in the gallery's options until the toast closes, when the `closed`
      // callback resets it to undefined.
      this.galleryService.updateOptions({ downloadError: 'Failed to download. Try again later' });
      this.toast.openError(
        'Unable to download the MMS file. Please try again later or contact support for assistance.',
        { closed: () => this.galleryService.updateOptions({ downloadError: undefined }) },
      );
    }
  }

  private sendEvent(name: 'Download' | 'Download_All'): void {
    this.analyticsService.sendEvent(name, AnalyticsScreenName.AWS);
  }
}
