/** The schema of the real log service. Queries with other names are refused. */
export const logSchema = /* GraphQL */ `
  scalar DateTime

  enum LogCallOrigin {
    CALLBACK
    INCOMING
    INTERNAL
    OUTCAMP
    OUTGOING
    UNDEFINED
  }
  enum LogMessageOrigin {
    INBOUND
    OUTBOUND
    UNKNOWN
  }
  enum MessageType {
    MMS
    SMS
    UNKNOWN
  }
  enum CallOwnerResultType {
    EMPTY
    EXTERNAL_PHONE
    GUID
  }
  enum LogRequestState {
    CONNECTED
    DROPPED
    MESSAGE
    MISSED
    NO_ANSWER
    REPLIED
    VOICE_MAIL
  }
  enum LogSortDirection {
    ASC
    DESC
  }
  enum ParticipantRole {
    CONSULTANT
    MERGED
    NOT_DIALED
    OWNER
    TRANSFER_RECEIVER
    VOICE_MAIL_RECEIVER
  }
  enum LogSystemDisposition {
    ABANDONED_QUEUE
    ACCESS_DENIED
    AGENT_ABANDONED
    AGENT_BUSY
    AGENT_DECLINED
    AGENT_DEVICE_NOT_REGISTERED
    AGENT_DND
    AGENT_NO_RESPONSE
    AGENT_UNREACHABLE
    ANSWERING_MACHINE
    BLOCKED_BY_DNC
    BLOCKED_BY_FDNC
    CALLBACK_REQUESTED
    CALL_TO_SELF
    CLIENT_ABANDONED
    CLIENT_BUSY
    CLIENT_NO_RESPONSE
    DROPPED_BY_CONTACT
    HANDLED_BY_CALLED_UA
    INSUFFICIENT_FUNDS
    NONE
    NORMAL
    RESERVED1
    SERVER_FAILURE
    TOO_LONG_CONVERSATION
    WRONG_NUMBER
    ANTISPAM_BLOCKED
  }
  enum LogParticipantCallStatus {
    ABANDONED_QUEUE
    ACCESS_DENIED
    AGENT_ABANDONED
    AGENT_BUSY
    AGENT_DECLINED
    AGENT_DEVICE_NOT_REGISTERED
    AGENT_DND
    AGENT_NO_RESPONSE
    AGENT_UNREACHABLE
    BLOCKED_BY_DNC
    BLOCKED_BY_FDNC
    CALLBACK_REQUESTED
    CLIENT_ABANDONED
    CLIENT_BUSY
    CLIENT_NO_RESPONSE
    CONNECTED
    DROPPED_BY_CONTACT
    INSUFFICIENT_FUNDS
    NONE
    OTHER_REASON
    SERVER_FAILURE
    WRONG_NUMBER
    ANTISPAM_BLOCKED
  }

  type Person {
    name: String
  }
  type Client {
    address: String
  }
  type CallOwnerInfo {
    data: String
    resultType: CallOwnerResultType
  }
  type LogAgent {
    guid: String
    name: String
    wasConnected: Boolean
    role: ParticipantRole
    phone: String
    callStatus: LogParticipantCallStatus
  }
  type LogGroup {
    name: String
    groupGuid: String
  }
  type CallInfo {
    origin: LogCallOrigin
    businessNumber: String
    duration: Int
    telephonyId: String
    recordingId: String
    recordingDuration: Float
    campaignId: String
    groups: [LogGroup!]
    systemDisposition: LogSystemDisposition
    agentDisposition: String
  }
  type VoiceMailInfo {
    removed: DateTime
    text: String
    recordingId: String
    duration: Float
    whoRemoved: String
    whoRemovedId: String
  }
  type LogFlags {
    state: LogRequestState
  }
  type LogStatistics {
    greetingsTime: Int
    handleTime: Int
    holdTime: Int
    previewTime: Int
    talkTime: Int
    waitTime: Int
    transferWaitTime: Int
    dialTime: Int
  }
  type MessageAttachment {
    file: String
    size: Int
    isNotSupportedFormat: Boolean
  }
  type MessageInfo {
    origin: LogMessageOrigin
    businessNumber: String
    numParts: Int
    text: String
    attachments: [MessageAttachment!]
  }
  type PageInfo {
    hasNextPage: Boolean!
    hasPreviousPage: Boolean!
  }

  type CallLogItem {
    id: ID
    created: DateTime
    requestGuid: String
    comment: String
    updated: DateTime
    updatedBy: Person
    client: Client
    agents: [LogAgent!]
    callOwnerInfo: CallOwnerInfo
    callInfo: CallInfo
    voiceMailInfo: VoiceMailInfo
    flags: LogFlags
    statistics: LogStatistics
  }
  type CallLog {
    pageInfo: PageInfo!
    items: [CallLogItem!]!
    totalCount: Int!
  }
  type CallLogReport {
    downloadLink: String
    id: ID
    created: DateTime
    requestGuid: String
    comment: String
    updated: DateTime
    updatedBy: Person
    client: Client
    agents: [LogAgent!]
    callOwnerInfo: CallOwnerInfo
    callInfo: CallInfo
    voiceMailInfo: VoiceMailInfo
    flags: LogFlags
    statistics: LogStatistics
  }

  type MessageLogItem {
    id: ID
    created: DateTime
    requestGuid: String
    comment: String
    updated: DateTime
    updatedBy: Person
    client: Client
    agents: [LogAgent!]
    callOwnerInfo: CallOwnerInfo
    messageInfo: MessageInfo
  }
  type MessageLog {
    pageInfo: PageInfo!
    items: [MessageLogItem!]!
    totalCount: Int!
  }
  type MessageLogReport {
    downloadLink: String
    id: ID
    created: DateTime
    requestGuid: String
    comment: String
    updated: DateTime
    updatedBy: Person
    client: Client
    agents: [LogAgent!]
    callOwnerInfo: CallOwnerInfo
    messageInfo: MessageInfo
  }

  input DalRequestSortInput {
    created: LogSortDirection
  }
  input GuidFilter {
    in: [String!]
    eq: String
  }
  input TextFilter {
    in: [String!]
    eq: String
    neq: String
    contains: String
    icontains: String
  }
  input CallOriginFilter {
    in: [LogCallOrigin!]
  }
  input MessageOriginFilter {
    in: [LogMessageOrigin!]
  }
  input StateFilter {
    in: [LogRequestState!]
  }
  input DispositionFilter {
    in: [LogSystemDisposition!]
  }
  input GroupFilter {
    guid: GuidFilter
  }
  input GroupListFilter {
    any: Boolean
    some: GroupFilter
  }
  input AgentFilter {
    guid: GuidFilter
    phone: TextFilter
    wasConnected: Boolean
    and: [AgentFilter!]
  }
  input AgentListFilter {
    any: Boolean
    some: AgentFilter
  }
  input CallInfoFilter {
    origin: CallOriginFilter
    businessNumber: TextFilter
    campaignId: GuidFilter
    agentDisposition: GuidFilter
    systemDisposition: DispositionFilter
    groups: GroupListFilter
  }
  input MessageInfoFilter {
    origin: MessageOriginFilter
    businessNumber: TextFilter
    text: TextFilter
  }
  input FlagsFilter {
    state: StateFilter
  }
  input ClientFilter {
    address: TextFilter
  }
  input VoicemailFilter {
    text: TextFilter
    assignedBoxId: GuidFilter
  }
  input DalRequestFilterInput {
    callInfo: CallInfoFilter
    messageInfo: MessageInfoFilter
    flags: FlagsFilter
    requestGuid: GuidFilter
    client: ClientFilter
    comment: TextFilter
    voicemailInfo: VoicemailFilter
    agents: AgentListFilter
    and: [DalRequestFilterInput!]
    or: [DalRequestFilterInput!]
  }

  type Query {
    calllog(
      from: DateTime!
      to: DateTime!
      order: [DalRequestSortInput!]
      where: DalRequestFilterInput
      mediaOnly: Boolean
      take: Int
      skip: Int
    ): CallLog!
    calllogReport(
      from: DateTime!
      to: DateTime!
      order: [DalRequestSortInput!]
      where: DalRequestFilterInput
      mediaOnly: Boolean
      timezone: String!
    ): [CallLogReport!]!
    messagelog(
      from: DateTime!
      to: DateTime!
      messagetype: MessageType
      order: [DalRequestSortInput!]
      where: DalRequestFilterInput
      take: Int
      skip: Int
    ): MessageLog!
    messagelogReport(
      from: DateTime!
      to: DateTime!
      messagetype: MessageType
      order: [DalRequestSortInput!]
      where: DalRequestFilterInput
      timezone: String!
    ): [MessageLogReport!]!
  }
`;
