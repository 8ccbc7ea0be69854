/*
 * Reports what a user does in the campaign editor as named analytics events. Each method picks an
 * event name, adds properties where they are needed and hands both to the inherited `send`; the
 * class keeps no state. The names are fixed strings, so renaming a method leaves the reported
 * event unchanged.
 */
import { Service } from '@angular/core';
import type { CampaignMode } from '@data/campaigns/campaign.model';
import type { Disposition, DispositionAssignment } from '@data/dispositions/disposition.model';
import { describeAssignment } from './disposition-event.model';
import { DialerEvents } from './dialer-events';

@Service()
export class CampaignEditorAnalytics extends DialerEvents {
  /** `mode` is the dialing mode that the campaign had before it was saved. */
  sendSaveEvent(mode: CampaignMode): void {
    this.send('Save_Campaign', { 'Dialing mode': mode });
  }

  sendSaveAgentDispositionEvent(): void {
    this.send('Save_AgentDisposition_Name');
  }

  sendEnabledAgentDispositionEvent(isOn: boolean): void {
    // The state is part of the event name and not a property: true sends
    // 'TurnOn_AgentDisposition', false 'TurnOff_AgentDisposition'.
    this.send(isOn ? 'TurnOn_AgentDisposition' : 'TurnOff_AgentDisposition');
  }

  sendSystemDispositionInfoEvent(
    { id, name }: Disposition,
    assignment: DispositionAssignment,
  ): void {
    // The assignment's fields are merged into the same flat object. They are spread last, so a
    // field called `DispositionId` or `Name` among them would replace the value set before it.
    const properties = { DispositionId: id, Name: name, ...describeAssignment(assignment) };
    this.send('Set_SystemDisposition', properties);
  }

  sendUploadRecordListEvent(): void {
    this.send('Upload_RecordList');
  }

  sendAddMoreRecordListEvent(): void {
    this.send('Add_More_RecordList');
  }

  sendReplaceRecordListEvent(): void {
    this.send('Replace_RecordList');
  }

  sendDownloadFailedRecordsEvent(): void {
    this.send('Download_FailedRecords');
  }

  sendCloseFailedRecordsEvent(): void {
    this.send('Close_FailedRecords');
  }

  sendShowWarningRecordListEvent(): void {
    this.send('Show_Warning_RecordList');
  }

  sendDeleteRecordListEvent(): void {
    this.send('Delete_RecordList');
  }

  sendExportRecordListEvent(): void {
    this.send('Export_RecordList');
  }

  sendChangingAMDStatus(isOn: boolean): void {
    // `isOn` should be the state after the change, because it selects the 'TurnOn' name.
    this.send(isOn ? 'TurnOn_AMD' : 'TurnOff_AMD');
  }

  sendToggleLocalPresence(isOn: boolean): void {
    this.send(isOn ? 'TurnOn_LocalPresence' : 'TurnOff_LocalPresence');
  }

  sendRefreshBnList(): void {
    this.send('Refresh_BNlist');
  }

  sendDownloadMissedArea(): void {
    this.send('Download_missed_area_codes');
  }
}
