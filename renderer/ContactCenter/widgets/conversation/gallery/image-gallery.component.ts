import { CdkTrapFocus } from '@angular/cdk/a11y';
import { Component, computed, type ElementRef, inject, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { MatMenu, MatMenuContent, MatMenuTrigger } from '@angular/material/menu';
import { FileSizePipe } from '@core/utils/pipes/file-size.pipe';
import { PictureDirective } from '@ui-kit/directives/picture.directive';
import { ChevronComponent } from '@ui-kit/buttons/chevron.component';
import { RoundButtonComponent } from '@ui-kit/buttons/round-button.component';
import { TertiaryButtonComponent } from '@ui-kit/buttons/tertiary-button.component';
import {
  IconChevronLeftComponent,
  IconChevronRightComponent,
  IconDownloadComponent,
} from '@ui-kit/icons/icons.component';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { GalleryService } from './gallery.service';
import { ImageGalleryDownloadMenuComponent } from './image-gallery-download-menu.component';

/**
 * Shows the images of a message in a gallery that fills the window. Clicking the background closes
 * the gallery.
 */
@Component({
  selector: 'app-image-gallery',
  imports: [
    CdkTrapFocus,
    ChevronComponent,
    FileSizePipe,
    IconChevronLeftComponent,
    IconChevronRightComponent,
    IconDownloadComponent,
    ImageGalleryDownloadMenuComponent,
    MatMenu,
    MatMenuContent,
    MatMenuTrigger,
    PictureDirective,
    RoundButtonComponent,
    TertiaryButtonComponent,
    TooltipDirective,
  ],
  templateUrl: './image-gallery.component.html',
  styleUrl: './image-gallery.component.scss',
})
export class ImageGalleryComponent {
  protected readonly galleryService = inject(GalleryService);

  protected readonly isShown = toSignal(this.galleryService.visibilityChanged$);
  protected readonly images = toSignal(this.galleryService.images$, { requireSync: true });
  protected readonly index = toSignal(this.galleryService.index$, { requireSync: true });
  protected readonly options = toSignal(this.galleryService.options$, { requireSync: true });
  protected readonly activeImage = computed(() => this.images()[this.index()]);

  private readonly picture = viewChild<ElementRef<HTMLImageElement>>('picture');

  protected next(): void {
    this.galleryService.changeImageIndex(this.index() + 1);
  }

  protected previous(): void {
    this.galleryService.changeImageIndex(this.index() - 1);
  }

  /**
   * Shows the image whose thumbnail was clicked. If the image is already visible, the click closes
   * the gallery, like a click on the background.
   */
  protected selectImage(event: Event, index: number): void {
    if (index === this.index()) return;
    event.stopPropagation();
    this.galleryService.changeImageIndex(index);
  }

  /**
   * Closes the gallery if the user clicked outside the image. Checks the pointer's position,
   * because an invisible side button may cover part of the image.
   */
  protected closeBesideImage({ clientX, clientY }: MouseEvent): void {
    const picture = this.picture()?.nativeElement;
    if (!picture || !document.elementsFromPoint(clientX, clientY).includes(picture)) this.close();
  }

  protected close(): void {
    this.galleryService.toggleVisibility(false);
  }

  /** Escape closes the gallery. If a menu is open, Escape closes only the menu. */
  protected closeByKey(event: Event): void {
    if (!event.defaultPrevented) this.close();
  }
}
