/*
 * Builds audio elements and points them at the current speaker. The element is returned at once,
 * while the speaker is looked up and applied in the background.
 */
import { DOCUMENT, inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { MediaDevicesStateQuery } from './media-devices-state.query';

export type AudioElementOptions = {
  id?: string;
  /** From 0 to 1. */
  volume?: number;
  autoplay?: boolean;
  idTest?: string;
};

/** Creates audio elements that use the chosen speaker. */
@Service()
export class MediaController {
  private readonly document = inject(DOCUMENT);
  private readonly mediaQuery = inject(MediaDevicesStateQuery);

  createAudioElement({ id, volume, autoplay, idTest }: AudioElementOptions): HTMLAudioElement {
    const element = this.document.createElement('audio');
    if (id) element.id = id;
    // Compared with undefined because 0 is a valid volume; a truthiness check would skip it and
    // leave the element at full volume.
    if (volume !== undefined) element.volume = volume;
    if (autoplay) element.autoplay = true;
    if (idTest) element.setAttribute('id-test', idTest);
    // Not awaited, so sound played very early may still use the browser's default output.
    void this.chooseOutput(element);
    return element;
  }

  insertAudioElement(options: AudioElementOptions): HTMLAudioElement {
    const element = this.createAudioElement(options);
    this.document.body.append(element);
    return element;
  }

  private async chooseOutput(element: HTMLAudioElement): Promise<void> {
    // Takes only the first value, so an existing element doesn't follow a later change of speaker.
    const device = await firstValueFrom(this.mediaQuery.selectAudioOutputDevice());
    // With no known speaker, or in a browser without `setSinkId`, the element keeps the default
    // output.
    if (!device || !('setSinkId' in element)) return;
    await element
      .setSinkId(device.deviceId)
      .catch(() => console.warn("MediaController::createAudioElement: Can't set sinkId"));
  }
}
