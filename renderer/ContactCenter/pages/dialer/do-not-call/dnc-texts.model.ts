/**
 * Holds the user-facing texts for the do-not-call features. `TdncImporter` takes its messages from
 * `errors`, and the `fdnc` texts fill the dialog that `FdncSettingsComponent` shows before it
 * switches the scrubber. `as const` makes the texts read-only to the type checker, so an
 * assignment to one doesn't compile.
 */
export const DncTexts = {
  errors: {
    maxFileSize: 'File size exceeds 10 MB. Please select a smaller file',
    format: 'Invalid file format. Please upload a CSV file',
    template: 'File content does not match the template',
    inProgress: 'Other operation is currently in progress for tDNC',
    empty: "File doesn't contain any records",
  },
  fdnc: {
    enablingTitle: 'Enabling national DNC list scrubber',
    disablingTitle: 'Disabling national DNC list scrubber',
    enablingDescription:
      'Brevane supports automatic pre-call scrubbing services to verify your dialing lists against “Do Not Call” lists.',
    disablingDescription:
      'If adherence to the national "Do Not Call" registry is required for a given campaign(s), the list needs to be scrubbed in advance. You agree and acknowledge full responsibility and liability for all acts or omissions that occur under your account, including without limitation the content of the messages and calls transmitted through the Brevane.',
  },
} as const;
