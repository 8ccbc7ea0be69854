/*
 * Maps each event on the campaigns page to a method with a fixed event name. The methods take no
 * arguments and pass only that name to the inherited send, which adds the current screen, so no
 * event sent here carries extra properties. The names must be assignable to AnalyticsEventName, so
 * a name can't be changed here without checking that type.
 */
import { Service } from '@angular/core';
import { DialerEvents } from './dialer-events';

/**
 * Sends analytics events about the campaigns page, and about uploads and downloads of dialer files.
 */
@Service()
export class CampaignsPageAnalytics extends DialerEvents {
  sendCreateEvent(): void {
    this.send('Create_Campaign');
  }

  sendEditCampaignEvent(): void {
    this.send('Edit_Campaign');
  }

  sendDeleteCampaignEvent(): void {
    this.send('Delete_Campaign');
  }

  sendDownloadTemplateRecordListEvent(): void {
    this.send('Download_Template_RecordList');
  }

  sendCancelUploadRecordListEvent(): void {
    this.send('Cancel_Upload_RecordList');
  }

  sendUploadTDNCEvent(): void {
    this.send('Upload_TDNC');
  }

  sendDownloadTemplateTDNCEvent(): void {
    this.send('Download_Template_TDNC');
  }

  sendCancelUploadTDNCEvent(): void {
    this.send('Cancel_Upload_TDNC');
  }

  sendShowWarningTDNCEvent(): void {
    this.send('Show_Warning_TDNC');
  }

  sendAddMoreTDNCEvent(): void {
    this.send('Add_More_TDNC');
  }

  sendReplaceTDNCEvent(): void {
    this.send('Replace_TDNC');
  }

  sendDeleteTDNCEvent(): void {
    this.send('Delete_TDNC');
  }

  sendExportTDNCEvent(): void {
    this.send('Export_TDNC');
  }
}
