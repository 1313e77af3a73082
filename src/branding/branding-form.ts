import type { DocumentBrandingConfig, FieldConfig, StoredBranding } from './branding.ts';
import { brandingFonts } from './branding-tables.ts';

type Part = 'header' | 'footer';

interface ElementField {
  label: string;
  name: `${Part}.${string}`;
  placeholder: string;
}

export const headerFields: ElementField[] = [
  { label: 'Tag Line', name: 'header.tagline', placeholder: 'Enter a tagline' },
  { label: 'Caption', name: 'header.caption', placeholder: 'Enter caption' },
  { label: 'Email', name: 'header.email', placeholder: 'Enter email' },
  { label: 'Phone Number', name: 'header.phoneNumber', placeholder: 'Enter phone number' },
];

export const footerFields: ElementField[] = [
  { label: 'Tag Line', name: 'footer.tagline', placeholder: 'Enter a tagline' },
  { label: 'Address', name: 'footer.address', placeholder: 'Enter Address' },
  { label: 'Copyright', name: 'footer.copyright', placeholder: 'Enter copyright text' },
  { label: 'Instagram', name: 'footer.instagram', placeholder: 'Enter instagram url or handle' },
  { label: 'LinkedIn', name: 'footer.linkedIn', placeholder: 'Enter linkedin url or handle' },
  { label: 'Twitter', name: 'footer.xTwitter', placeholder: 'Enter twitter url or handle' },
];

/** Completes one element: whatever is missing counts as shown and empty. */
const transformField = (element?: Partial<FieldConfig> | null): FieldConfig => ({
  isEnabled: element?.isEnabled ?? true,
  value: element?.value ?? null,
});

/** Completes the stored branding. A team that has chosen no templates yet starts with the first ones. */
export function completeBranding(saved: StoredBranding | null): DocumentBrandingConfig {
  const isConfigured = Boolean(saved?.header?.templateId || saved?.footer?.templateId);
  const { header, footer, miscellaneous, ...rest } = isConfigured ? saved! : ({} as Partial<StoredBranding>);
  const toLook = (part: Partial<DocumentBrandingConfig[Part]> = {}) => ({
    color: part.color ?? null,
    fontColor: part.fontColor ?? null,
    font: part.font ?? null,
  });
  return {
    ...rest,
    isEnabled: saved?.isEnabled ?? true,
    header: {
      ...toLook(header),
      templateId: isConfigured ? (header?.templateId ?? null) : '1-header',
      logoImage: transformField(header?.logoImage),
      headerImage: transformField(header?.headerImage),
      tagline: transformField(header?.tagline),
      caption: transformField(header?.caption),
      email: transformField(header?.email),
      phoneNumber: transformField(header?.phoneNumber),
    },
    footer: {
      ...toLook(footer),
      templateId: isConfigured ? (footer?.templateId ?? null) : '1-footer',
      tagline: transformField(footer?.tagline),
      address: transformField(footer?.address),
      copyright: transformField(footer?.copyright),
      instagram: transformField(footer?.instagram),
      linkedIn: transformField(footer?.linkedIn),
      xTwitter: transformField(footer?.xTwitter),
    },
    miscellaneous: {
      documentBgColor: miscellaneous?.documentBgColor ?? null,
      headingFont: miscellaneous?.headingFont ?? brandingFonts[0]!,
      bodyFont: miscellaneous?.bodyFont ?? brandingFonts[0]!,
      bodyFontColor: miscellaneous?.bodyFontColor ?? null,
    },
  };
}

/** Branding to store for a form's values: an emptied colour keeps the saved one, an emptied font becomes none. */
export function toBranding(
  values: DocumentBrandingConfig,
  saved: DocumentBrandingConfig,
): DocumentBrandingConfig {
  const toLook = (part: Part) => ({
    color: values[part].color || saved[part].color,
    fontColor: values[part].fontColor || saved[part].fontColor,
    font: values[part].font || null,
  });
  return {
    ...values,
    header: { ...values.header, ...toLook('header') },
    footer: { ...values.footer, ...toLook('footer') },
    miscellaneous: {
      ...values.miscellaneous,
      documentBgColor: values.miscellaneous.documentBgColor || saved.miscellaneous.documentBgColor,
      bodyFontColor: values.miscellaneous.bodyFontColor || saved.miscellaneous.bodyFontColor,
    },
  };
}
