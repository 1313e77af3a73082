export interface NoteCategoryTemplate {
  name: string;
  /** HTML from which the service writes the category's note. */
  prompt: string;
  /** 0.5 is the style "Bullets", 1 "Paragraph", -1 none. */
  detailLevel: number;
  manualOnly: boolean;
  externalFieldIds: string[];
}

export interface DocumentTemplate {
  name: string;
  /** HTML; what the service is to write stands between "[" and "]". */
  value: string;
  upload: boolean;
  email: boolean;
}

/** What the service produces for the meetings held under it. */
export interface MeetingType {
  $id: string;
  $createdAt: string;
  $updatedAt: string;
  name: string;
  /** "account": its creator's own; "team": everybody's. */
  scope: 'account' | 'team';
  status: 'draft' | 'published';
  /** Archived. */
  disabled: boolean;
  default: boolean;
  createdBy: string | null;
  activityType: string | null;
  noteDestination: string | null;
  autoLinkContact: boolean;
  script: { pages: string[] } | null;
  noteTemplate: { categories: NoteCategoryTemplate[]; email: boolean } | null;
  documentTemplates: DocumentTemplate[];
  scorecard: null;
}
