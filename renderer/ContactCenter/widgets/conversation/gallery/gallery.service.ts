/*
 * Holds the images, the index and the options as streams that replay their latest value to new
 * subscribers. Opening the gallery sets the images first, then the index, and then announces the
 * visibility.
 */
import { Service } from '@angular/core';
import { limit } from '@core/utils/number-utils.model';
import { BehaviorSubject, Subject } from 'rxjs';
import type { DownloadOption, GalleryImage, GalleryOptions } from './gallery.model';

const defaultOptions: GalleryOptions = { allowDownload: true };

/**
 * Opens images in the gallery, and stores which image is visible. The page has only one gallery.
 */
@Service()
export class GalleryService {
  private readonly images = new BehaviorSubject<readonly GalleryImage[]>([]);
  private readonly index = new BehaviorSubject(0);
  private readonly options = new BehaviorSubject(defaultOptions);
  /**
   * Doesn't replay its last value, so the gallery must subscribe before it is opened.
   */
  private readonly visibilityChanges = new Subject<boolean>();
  readonly images$ = this.images.asObservable();
  readonly index$ = this.index.asObservable();
  readonly options$ = this.options.asObservable();
  readonly visibilityChanged$ = this.visibilityChanges.asObservable();

  showImageInGallery(
    images: readonly GalleryImage[],
    index = 0,
    options: GalleryOptions = defaultOptions,
  ): void {
    // Must come first, because the index is limited by the number of images.
    this.initGallery(images);
    const isVisible = true;
    this.toggleVisibility(isVisible, index);
    // Must come after `toggleVisibility`, which resets the options to the defaults.
    this.options.next(options);
  }

  initGallery(images: readonly GalleryImage[]): void {
    this.images.next(images);
  }

  toggleVisibility(isVisible: boolean, index = 0): void {
    if (isVisible) {
      this.changeImageIndex(index);
      this.options.next(defaultOptions);
    }
    this.visibilityChanges.next(isVisible);
  }

  changeImageIndex(index: number): void {
    const count = this.images.value.length;
    // With 5 images, index 7 becomes 4. Without images, the index stays as it was.
    if (count > 0) this.index.next(limit(index, { min: 0, max: count - 1 }));
  }

  updateOptions(options: Partial<GalleryOptions>): void {
    this.options.next({ ...this.options.value, ...options });
  }

  downloadFiles(option: DownloadOption): void {
    // Does nothing if the options have no `download` callback, as in the defaults.
    this.options.value.download?.(option, this.index.value);
  }
}
