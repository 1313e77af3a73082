/**
 * Paths of the Noterra service, each once. The interface builds its addresses from this table (see endpoints.ts) and
 * the local service registers its routes from it. Names in braces are parameters; a path that ends in "?" is always
 * called with query parameters. The table is the whole interface of the service. Paths that no screen needs have no route
 * in the local service, and a call to one doesn't compile.
 */
export const paths = {
  v1: {
    config: {
      getAppConfig: '/v1/app-config',
    },
    functions: {
      setDefaultAccountRegion: '/v1/functions/default-account-region',
      storeVoiceBiometrics: '/v1/functions/storeVoiceBiometric',
    },
    session: {
      createEmailSession: '/v1/sessions/email-session',
      getCurrentSession: '/v1/sessions/current',
      resetPasswordConfirmation: '/v1/sessions/reset-password-confirmation',
      resetPasswordRequest: '/v1/sessions/reset-password-request',
      magicLinkRequest: '/v1/sessions/magic-link-request',
      verifyMagicLink: '/v1/sessions/magic-link-session',
    },
    accounts: {
      getAccountDetails: '/v1/accounts/{accountId}/details',
      deleteProfilePicture: '/v1/accounts/{accountId}/profile-picture',
      getAccountSession: '/v1/accounts/{accountId}/sessions',
      getPartnerStackReferralLink: '/v1/accounts/{accountId}/get-partnerstack-referral-link',
      createPartnerStackReferralLink: '/v1/accounts/{accountId}/create-partnerstack-referral-link',
      getProfilePicture: '/v1/accounts/{accountId}/profile-picture',
      sendVerificationEmail: '/v1/accounts/{accountId}/send-verification-email',
      updateAccountDetails: '/v1/accounts/{accountId}/details',
      updateVerification: '/v1/accounts/{accountId}/update-verification',
      uploadProfilePicture: '/v1/accounts/{accountId}/profile-picture',
      updatePassword: '/v1/accounts/{accountId}/password',
      sessions: {
        deleteSession: '/v1/accounts/{accountId}/sessions/{sessionId}',
      },
      getDeviceJwt: '/v1/accounts/{accountId}/device-jwt',
      telnyxSipCredentials: '/v1/accounts/{accountId}/telnyx/sip-credentials',
    },
    oauth: {
      authorizeToken: '/v1/oauth/authorize',
      getOAuthInstallUrl: '/v1/oauth/install-url?',
      slack: {
        authorizeSlackToken: '/v1/oauth/slack/authorize',
        unauthorizeSlackToken: '/v1/oauth/slack/authorize?teamId={teamId}',
      },
      unregisterOAuth: '/v1/oauth/revoke/{type}?',
    },
    oauth2: {
      authorize: '/v1/oauth2/authorize',
      getClient: '/v1/oauth2/authorize/client/{clientId}',
    },
    regions: {
      getRegions: '/v1/regions',
    },
    ping: '/v1/ping',
    teams: {
      getTeams: '/v1/teams',
      getTeamPreferences: '/v1/teams/{teamId}/preferences',
      getCustomSpellings: '/v1/teams/{teamId}/preferences/custom-spellings',
      getVocabularyList: '/v1/teams/{teamId}/preferences/vocabularies',
      setCustomSpellings: '/v1/teams/{teamId}/preferences/custom-spellings',
      setVocabularyList: '/v1/teams/{teamId}/preferences/vocabularies',
      getPersons: '/v1/teams/{teamId}/persons?',
      getPersonById: '/v1/teams/{teamId}/persons/{personId}',
      updatePersonMeta: '/v1/teams/{teamId}/persons/{personId}',
      updatePersonField: '/v1/teams/{teamId}/persons/{personId}/field',
      getFields: '/v1/teams/{teamId}/persons/fields',
      getPreConfiguredFields: '/v1/teams/{teamId}/persons/fields/suggestions',
      setFields: '/v1/teams/{teamId}/persons/fields',
      setFile: '/v1/teams/{teamId}/persons/{personId}/fields/{fieldKey}/file',
      getUploadUrl: '/v1/teams/{teamId}/persons/{personId}/fields/{fieldKey}/file/upload?',
      getFileUrl: '/v1/teams/{teamId}/persons/{personId}/fields/{fieldKey}/file',
      deleteFile: '/v1/teams/{teamId}/persons/{personId}/fields/{fieldKey}/file',
      createMeeting: '/v1/teams/{teamId}/meetings',
      addTeamMember: '/v1/teams/{teamId}/members',
      getDocumentBrandingConfig: '/v1/teams/{teamId}/document-branding',
      getDocumentBrandingPreview: '/v1/teams/{teamId}/document-branding/preview',
      getTeamBanner: '/v1/teams/{teamId}/banner',
      getTeamIntegrations: '/v1/teams/{teamId}/integrations',
      deleteIntegration: '/v1/teams/{teamId}/integrations/{integrationId}',
      listTeamMembers: '/v1/teams/{teamId}/members?',
      registerCallerId: '/v1/teams/{teamId}/dialer/caller-id',
      updateDocumentBrandingConfig: '/v1/teams/{teamId}/document-branding',
      uploadTeamBanner: '/v1/teams/{teamId}/banner',
      getSharablePage: '/v1/teams/{teamId}/sharable-pages?',
      deleteSharablePage: '/v1/teams/{teamId}/sharable-pages/{sharablePageId}',
      createSharablePage: '/v1/teams/{teamId}/sharable-pages/',
      updateSharablePage: '/v1/teams/{teamId}/sharable-pages/{sharablePageId}',
      getBrandingLayout: '/v1/teams/{teamId}/document-branding/layout',
      getSharablePageMeta: '/v1/teams/{teamId}/sharable-pages/{referenceId}/external/meta',
      getExternalSharablepage: '/v1/teams/{teamId}/sharable-pages/{referenceId}/external',
      getExternalBrandingLayout: '/v1/teams/{teamId}/sharable-pages/{referenceId}/external/layout',
      getExternalDatasourceUrl:
        '/v1/teams/{teamId}/sharable-pages/{referenceId}/external/datasource/{datasourceId}/url?shareToken={shareToken}',
      getExternalThumbnail:
        '/v1/teams/{teamId}/sharable-pages/{referenceId}/external/datasource/{datasourceId}/thumbnail',
      getSharablePageToken: '/v1/teams/{teamId}/sharable-pages/{referenceId}/external/token',
      createAuthorizeSession: '/v1/teams/{teamId}/sharable-pages/{referenceId}/external/session',
      getBillingCustomerId: '/v1/teams/{teamId}/preferences/billing/customer-id',
      createBillingPortal: '/v1/teams/{teamId}/preferences/billing/portal',
      createSnippetSubmittal:
        '/v1/teams/{teamId}/meetings/{meetingId}/recordings/snippets/{recordingSnippetId}/shareable-page',
      setPrivacy: '/v1/teams/{teamId}/members/{accountId}/preferences/privacy',
      getPrivacy: '/v1/teams/{teamId}/members/{accountId}/preferences/privacy',
      getPhoneCallLog: '/v1/teams/{teamId}/members/{accountId}/phone-calls/logs',
      meetings: {
        notes: {
          legacy: {
            updateNote: '/v1/teams/{teamId}/meeting-notes/{meetingNoteId}',
          },
          searchNoteLinks: '/v1/teams/{teamId}/meetings/{meetingId}/notes/links/{id}',
          updateNote: '/v1/teams/{teamId}/meetings/{meetingId}/notes/{meetingNoteId}',
          emailNote: '/v1/teams/{teamId}/meetings/{meetingId}/notes/email',
        },
        functions: {
          setMeetingAutojoin: '/v1/teams/{teamId}/meetings/{meetingId}/functions/set-meeting-autojoin',
          createConferenceCall: '/v1/teams/{teamId}/functions/create-conference-call/{phoneNumberId}',
          changeMeetingType: '/v1/teams/{teamId}/meetings/{meetingId}/functions/change-meeting-type',
          changeNoteDetailLevel: '/v1/teams/{teamId}/meetings/{meetingId}/functions/change-note-detail-level',
          linkContact: '/v1/teams/{teamId}/meetings/{meetingId}/functions/link-contact',
          pushDealNotes: '/v1/teams/{teamId}/meetings/{meetingId}/functions/push-deal-notes',
          getSuggestedMeetings: '/v1/teams/{teamId}/functions/detect-duplicates?',
          privacySetupForMeetings: '/v1/teams/{teamId}/meetings/{meetingId}/privacy',
          setRecordingState: '/v1/teams/{teamId}/meetings/{meetingId}/functions/set-recording-state',
          setTelnyxCallRecording: '/v1/teams/{teamId}/meetings/{meetingId}/functions/set-telnyx-recording',
        },
        sources: {
          getActiveSource: '/v1/teams/{teamId}/meetings/{meetingId}/sources/active',
          connectMeetingBot: '/v1/teams/{teamId}/meetings/{meetingId}/sources/meeting-bot',
          controlMeetingBot: '/v1/teams/{teamId}/meetings/{meetingId}/sources/meeting-bot/control',
          initializePhoneSource: '/v1/teams/{teamId}/meetings/{meetingId}/sources/phone',
          uploadSourceData: '/v1/teams/{teamId}/meetings/{meetingId}/sources',
          connectConferenceCall: '/v1/teams/{teamId}/meetings/{meetingId}/sources/conference-call',
          getUploadSourceUrl:
            '/v1/teams/{teamId}/meetings/{meetingId}/sources/upload?type={type}&createIfNotExists={createIfNotExists}',
        },
        status: {
          getStatus: '/v1/teams/{teamId}/meetings/{meetingId}/status',
        },
        finishMeeting: '/v1/teams/{teamId}/meetings/{meetingId}/finish',
        getMeetings: '/v1/teams/{teamId}/meetings?',
        search: '/v1/teams/{teamId}/meetings/search',
        noteCategories: {
          getNoteCategories: '/v1/teams/{teamId}/meetings/{meetingId}/note-categories',
          createNoteCategory: '/v1/teams/{teamId}/meetings/{meetingId}/note-categories',
          deleteNoteCategory: '/v1/teams/{teamId}/meetings/{meetingId}/note-categories/{noteCategoryId}',
          regenerateExistingNoteCategories:
            '/v1/teams/{teamId}/meetings/{meetingId}/note-categories/regenerate',
          updateNoteCategory: '/v1/teams/{teamId}/meetings/{meetingId}/note-categories/{noteCategoryId}',
        },
        heartbeat: {
          getHeartBeat: '/v1/teams/{teamId}/meetings/{meetingId}/heartbeat',
        },
        meetingDetails: '/v1/teams/{teamId}/meetings/{meetingId}/details',
        documents: {
          createMeetingDocument: '/v1/teams/{teamId}/meetings/{meetingId}/documents',
          deleteMeetingDocument: '/v1/teams/{teamId}/meetings/{meetingId}/documents/{filename}',
          getMeetingDocument: '/v1/teams/{teamId}/meetings/{meetingId}/documents/{filename}',
          publishMeetingDocument: '/v1/teams/{teamId}/meetings/{meetingId}/documents/{filename}/publish',
          regenerateExistingMeetingDocument: '/v1/teams/{teamId}/meetings/{meetingId}/documents/regenerate',
          regenerateNewMeetingDocument:
            '/v1/teams/{teamId}/meetings/{meetingId}/documents/{filename}/regenerate',
          uploadMeetingDocument: '/v1/teams/{teamId}/meetings/{meetingId}/documents/upload',
          emailMeetingDocument: '/v1/teams/{teamId}/meetings/{meetingId}/documents/{filename}/email',
        },
        deleteMeeting: '/v1/teams/{teamId}/meetings/{meetingId}',
        restoreMeeting: '/v1/teams/{teamId}/meetings/{meetingId}/restore',
        uploadContext: '/v1/teams/{teamId}/meetings/{meetingId}/attachments/upload-context',
        regenerateAllNotes: '/v1/teams/{teamId}/meetings/{meetingId}/functions/regenerate-notes',
        regenerateAllDocuments: '/v1/teams/{teamId}/meetings/{meetingId}/functions/regenerate-documents',
        getAttachment: '/v1/teams/{teamId}/meetings/{meetingId}/attachments/{attachmentId}',
        deleteAttachment: '/v1/teams/{teamId}/meetings/{meetingId}/attachments/{attachmentId}',
        fields: {
          getFieldSuggestions: '/v1/teams/{teamId}/meetings/{meetingId}/fields/suggestions',
          updateMeetingFields: '/v1/teams/{teamId}/meetings/{meetingId}/fields',
        },
        recordings: {
          getRecordingUrl: '/v1/teams/{teamId}/meetings/{meetingId}/recordings/url',
        },
        updateMeetingName: '/v1/teams/{teamId}/meetings/{meetingId}',
        snippets: {
          createRecordingSnippet: '/v1/teams/{teamId}/meetings/{meetingId}/recordings/snippets',
          deleteSnippet: '/v1/teams/{teamId}/meetings/{meetingId}/recordings/snippets/{recordingSnippetId}',
          getRecordingSnippet:
            '/v1/teams/{teamId}/meetings/{meetingId}/recordings/snippets/{recordingSnippetId}',
          getRecordingSnippetUrl:
            '/v1/teams/{teamId}/meetings/{meetingId}/recordings/snippets/{recordingSnippetId}/url',
          getSnippetThumbnail:
            '/v1/teams/{teamId}/meetings/{meetingId}/recordings/snippets/{recordingSnippetId}/thumbnail',
        },
        chat: {
          tolvIntelligence: '/v1/teams/{teamId}/meetings/{meetingId}/chat/message',
          getPrompts: '/v1/teams/{teamId}/meetings/{meetingId}/chat/prompts',
          postFeedback: '/v1/teams/{teamId}/meetings/{meetingId}/chat/feedback',
        },
      },
      members: {
        getMembers: '/v1/teams/{teamId}/members/{accountId}',
        postFeedback: '/v1/teams/{teamId}/members/{accountId}/feedback',
        deleteTeamMember: '/v1/teams/{teamId}/members/{accountId}',
        updateTeamMember: '/v1/teams/{teamId}/members/{accountId}',
        updateTeamMemberRole: '/v1/teams/{teamId}/members/{accountId}/role',
        assignRole: '/v1/teams/{teamId}/members/{accountId}/assign-role',
        setOnboardingRequested: '/v1/teams/{teamId}/members/{accountId}/onboarding-requested',
        preferences: {
          getOnboardingPreferences: '/v1/teams/{teamId}/members/{accountId}/preferences',
          getCallLanguageCodes: '/v1/teams/{teamId}/members/{accountId}/preferences/call-language-codes',
          getDiscardRecording: '/v1/teams/{teamId}/members/{accountId}/preferences/discard-recordings',
          getRecordingMode: '/v1/teams/{teamId}/members/{accountId}/preferences/recording-mode',
          getPolicyConsent: '/v1/teams/{teamId}/members/{accountId}/preferences/policy-consent',
          getShortMeetingDuration:
            '/v1/teams/{teamId}/members/{accountId}/preferences/short-meeting-duration',
          getRecordingConsentLanguage:
            '/v1/teams/{teamId}/members/{accountId}/preferences/recording-consent-language',
          getPlayConsentMessage: '/v1/teams/{teamId}/members/{accountId}/preferences/play-consent-message',
          getTeamMemberNotificationsPreferences:
            '/v1/teams/{teamId}/members/{accountId}/preferences/notifications',
          setCallLanguageCodes: '/v1/teams/{teamId}/members/{accountId}/preferences/call-language-codes',
          setDiscardRecordings: '/v1/teams/{teamId}/members/{accountId}/preferences/discard-recordings',
          setRecordingMode: '/v1/teams/{teamId}/members/{accountId}/preferences/recording-mode',
          setPolicyConsent: '/v1/teams/{teamId}/members/{accountId}/preferences/policy-consent',
          setShortMeetingDuration:
            '/v1/teams/{teamId}/members/{accountId}/preferences/short-meeting-duration',
          setRecordingConsentLanguage:
            '/v1/teams/{teamId}/members/{accountId}/preferences/recording-consent-language',
          setPlayConsentMessage: '/v1/teams/{teamId}/members/{accountId}/preferences/play-consent-message',
          getMemberRecordFromStart: '/v1/teams/{teamId}/members/{accountId}/preferences/record-from-start',
          setMemberRecordFromStart: '/v1/teams/{teamId}/members/{accountId}/preferences/record-from-start',
          updateTeamMemberNotificationsPreferences:
            '/v1/teams/{teamId}/members/{accountId}/preferences/notifications',
          getVoicemailGreetingUploadUrl:
            '/v1/teams/{teamId}/members/{accountId}/preferences/get-voicemail-greeting-upload-url',
          getVoicemailGreetingAudioUrl:
            '/v1/teams/{teamId}/members/{accountId}/preferences/get-voicemail-greeting-audio-url',
          getVoicemailGreeting: '/v1/teams/{teamId}/members/{accountId}/preferences/voicemail-greeting',
          setVoicemailGreeting: '/v1/teams/{teamId}/members/{accountId}/preferences/voicemail-greeting',
          deleteVoicemailGreeting: '/v1/teams/{teamId}/members/{accountId}/preferences/voicemail-greeting',
          // These three write, whatever their names say; those of the same names in the second version read.
          getMeetingTitlePreference:
            '/v1/teams/{teamId}/members/{accountId}/preferences/meeting-title-behavior',
          getPlayAudioConsent: '/v1/teams/{teamId}/members/{accountId}/preferences/play-bot-audio-consent',
          getSendChatConsent: '/v1/teams/{teamId}/members/{accountId}/preferences/send-bot-chat-consent',
          botPreferences: '/v1/teams/{teamId}/members/{accountId}/preferences/bot-preferences',
        },
      },
      dialer: {
        getCallerId: '/v1/teams/{teamId}/dialer/caller-id',
        getDeviceJwt: '/v1/teams/{teamId}/dialer/device-jwt',
        deleteCallerId: '/v1/teams/{teamId}/dialer/caller-id/{phoneNumberId}',
      },
      telnyx: {
        verifyCallerId: '/v1/teams/{teamId}/telnyx/verify',
        submitVerificationCode: '/v1/teams/{teamId}/telnyx/verify/submit-verification-code',
        deleteVerifiedCallerId: '/v1/teams/{teamId}/telnyx/verify/{phoneNumberId}',
      },
      phoneNumbers: {
        getPhoneNumbers: '/v1/teams/{teamId}/phone-numbers',
        getPhoneNumbersSubscriptions: '/v1/teams/{teamId}/phone-numbers/subscriptions',
        assignPhoneNumber: '/v1/teams/{teamId}/phone-numbers',
        unassignPhoneNumber: '/v1/teams/{teamId}/phone-numbers/{phoneNumberId}',
        releasePhoneNumber: '/v1/teams/{teamId}/phone-numbers/{phoneNumberId}/release',
        availablePhoneNumbers: '/v1/teams/{teamId}/phone-numbers/available',
        regulatoryCompliance: {
          initializeBundle: '/v1/teams/{teamId}/phone-numbers/regulatory-compliance/bundles/initialize',
          resumeRegulatoryBundle:
            '/v1/teams/{teamId}/phone-numbers/regulatory-compliance/bundles/{bundleSid}',
          getRegulatoryBundles: '/v1/teams/{teamId}/phone-numbers/regulatory-compliance/bundles',
          configureCustomerProfile:
            '/v1/teams/{teamId}/phone-numbers/regulatory-compliance/configure-customer-profile',
        },
        purchasePhoneNumbers: '/v1/teams/{teamId}/phone-numbers/purchase',
        changePhoneNumberScope: '/v1/teams/{teamId}/phone-numbers/functions/change-phone-number-scope',
      },
      billing: {
        voip: '/v1/teams/{teamId}/billings/voip',
      },
      productSubscription: {
        getCallingPackages: '/v1/teams/{teamId}/product-subscriptions/calling-packages',
        assignCallingPackage: '/v1/teams/{teamId}/product-subscriptions/calling-packages/assign',
        unAssignCallingPackage: '/v1/teams/{teamId}/product-subscriptions/calling-packages/unassign',
      },
      roles: {
        getRoles: '/v1/teams/{teamId}/roles',
        createRole: '/v1/teams/{teamId}/roles',
        updateRole: '/v1/teams/{teamId}/roles/{roleId}',
        cloneRole: '/v1/teams/{teamId}/roles/{roleId}/clone',
        deleteRole: '/v1/teams/{teamId}/roles/{roleId}',
        getRoleMembers: '/v1/teams/{teamId}/roles/{roleId}/members',
      },
      integrations: {
        deals: {
          getDealById: '/v1/teams/{teamId}/integrations/deals/{contactId}',
        },
        contacts: {
          getContacts: '/v1/teams/{teamId}/integrations/contacts',
          getContact: '/v1/teams/{teamId}/integrations/contacts/{contactId}',
        },
        activityTypes: {
          getActivityTypes: '/v1/teams/{teamId}/integrations/activity-types',
        },
        flags: {
          useUpdateIntegrationFlag: '/v1/teams/{teamId}/integrations/{integrationType}/flags/{flagKey}',
        },
        setIntegrationApiKey: '/v1/teams/{teamId}/integrations/authorize-key',
        useGetIntegrationsFlags: '/v1/teams/{teamId}/integrations/{integrationType}/flags',
      },
      webhooks: {
        subscriptions: {
          createSubscription: '/v1/teams/{teamId}/webhooks/subscriptions',
          listSubscriptions: '/v1/teams/{teamId}/webhooks/subscriptions',
          getSubscription: '/v1/teams/{teamId}/webhooks/subscriptions/{subscriptionId}',
          updateSubscription: '/v1/teams/{teamId}/webhooks/subscriptions/{subscriptionId}',
          rollSubscriptionSecret: '/v1/teams/{teamId}/webhooks/subscriptions/{subscriptionId}/rollSecret',
          deleteSubscription: '/v1/teams/{teamId}/webhooks/subscriptions/{subscriptionId}',
        },
        deliveries: {
          listDeliveries: '/v1/teams/{teamId}/webhooks/deliveries',
          retryDelivery: '/v1/teams/{teamId}/webhooks/deliveries/{deliveryId}/retry',
        },
        events: {
          getSamplePayload: '/v1/teams/{teamId}/webhooks/events/sample',
          getEvent: '/v1/teams/{teamId}/webhooks/events/{eventId}',
        },
      },
      analytics: {
        getAnalytics: '/v1/teams/{teamId}/analytics',
      },
      profile: {
        setTeamBanner: '/v1/teams/{teamId}/profile/banner',
      },
      meetingTypes: {
        getSuggestedMeetingType: '/v1/teams/{teamId}/meeting-types/detect?',
        getMeetingTypes:
          '/v1/teams/{teamId}/meeting-types?includeDisabled={includeArchived}&includeDraft={includeDraft}',
        generateScript: '/v1/teams/{teamId}/meeting-types/generate-script',
        reorderMeetngTypes: '/v1/teams/{teamId}/meeting-types/reorder',
        bulkDeleteMeetngTypes: '/v1/teams/{teamId}/meeting-types/bulk-delete',
        bulkArchiveMeetngTypes: '/v1/teams/{teamId}/meeting-types/bulk-archive',
        functions: {
          generateDocumentTemplateFromPDF:
            '/v1/teams/{teamId}/meeting-types/functions/generate-document-template-from-pdf',
          generateMeetingTypeFromTrainingData:
            '/v1/teams/{teamId}/meeting-types/functions/generate-meeting-type-from-training-data',
          generateMeetingTypeFromJobDescription:
            '/v1/teams/{teamId}/meeting-types/functions/generate-meeting-type-from-job-description',
        },
      },
      trainingData: {
        getTrainingDataList: '/v1/teams/{teamId}/training-data',
        getTrainingData: '/v1/teams/{teamId}/training-data/{trainingDataId}',
        createTrainingData: '/v1/teams/{teamId}/training-data',
        updateTrainingData: '/v1/teams/{teamId}/training-data/{trainingDataId}',
      },
      functions: {
        sendContactCard: '/v1/teams/{teamId}/functions/send-contact-card',
        setDefaultMeetingType: '/v1/teams/{teamId}/functions/default-meeting-type',
      },
    },
  },
  v2: {
    teams: {
      preferences: {
        getAppSettings: '/v2/teams/{teamId}/preferences/app-settings',
        setTeamAppSettings: '/v2/teams/{teamId}/preferences/app-settings/{key}',
      },
      meetingTypes: {
        createMeetingType: '/v2/teams/{teamId}/meeting-types',
        generateDocumentTemplate: '/v2/teams/{teamId}/meeting-types/generate-document-template',
        getMeetingType: '/v2/teams/{teamId}/meeting-types/{meetingTypeId}',
        updateMeetingType: '/v2/teams/{teamId}/meeting-types/{meetingTypeId}',
        deleteMeetingType: '/v2/teams/{teamId}/meeting-types/{meetingTypeId}',
        cloneMeetingType: '/v2/teams/{teamId}/meeting-types/{meetingTypeId}/clone',
      },
      members: {
        preferences: {
          getMeetingPrivacy: '/v2/teams/{teamId}/members/{accountId}/preferences/privacy',
          getCallLanguageCodes: '/v2/teams/{teamId}/members/{accountId}/preferences/call-language-codes',
          getDiscardRecording: '/v2/teams/{teamId}/members/{accountId}/preferences/discard-recordings',
          getRecordingMode: '/v2/teams/{teamId}/members/{accountId}/preferences/recording-mode',
          getShortMeetingDuration:
            '/v2/teams/{teamId}/members/{accountId}/preferences/short-meeting-duration',
          getRecordingConsentLanguage:
            '/v2/teams/{teamId}/members/{accountId}/preferences/recording-consent-language',
          getPlayConsentMessage: '/v2/teams/{teamId}/members/{accountId}/preferences/play-consent-message',
          getMemberRecordFromStart: '/v2/teams/{teamId}/members/{accountId}/preferences/record-from-start',
          getMeetingTitlePreference:
            '/v2/teams/{teamId}/members/{accountId}/preferences/meeting-title-behavior',
          getPlayAudioConsent: '/v2/teams/{teamId}/members/{accountId}/preferences/play-bot-audio-consent',
          getSendChatConsent: '/v2/teams/{teamId}/members/{accountId}/preferences/send-bot-chat-consent',
          getBotPreferences: '/v2/teams/{teamId}/members/{accountId}/preferences/bot-preferences',
        },
      },
    },
  },
} as const;

type Names<Path extends string> = Path extends `${string}{${infer Name}}${infer Rest}`
  ? [Name, ...Names<Rest>]
  : [];

/** Names in braces of a path. */
export type PathParameter<Path extends string> = Names<Path>[number];

type OneForEach<Parameters extends string[]> = { [Index in keyof Parameters]: string | boolean };

/** Arguments for a path: one for each parameter, in their order. */
export type PathArguments<Path extends string> = OneForEach<Names<Path>>;
