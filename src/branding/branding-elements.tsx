import { Box, MenuItem, Paper, Stack, Typography } from '@mui/material';
import type { ReactNode } from 'react';
import { FieldLabel } from '../ui/form/field-label.tsx';
import { RHFSelect } from '../ui/form/rhf-select.tsx';
import { RHFSwitch } from '../ui/form/rhf-switch.tsx';
import { RHFTextField } from '../ui/form/rhf-text-field.tsx';
import { footerFields, headerFields } from './branding-form.ts';
import { brandingFonts } from './branding-tables.ts';
import { ColorField } from './color-field.tsx';
import { ImageController } from './image-controller.tsx';

/** Inputs for the content of header and footer, and for colours and fonts. */
export function BrandingElements() {
  return (
    <>
      <Card title="Header">
        <ImageController
          name="header.logoImage.value"
          uploadLabel="Upload Logo"
          dialogTitle="Upload New Logo"
        />
        <ImageController
          name="header.headerImage.value"
          uploadLabel="Upload Header"
          dialogTitle="Upload New Header"
        />
        {headerFields.map((field) => (
          <ElementField key={field.name} {...field} />
        ))}
        <ColorField name="header.color" label="Header Color" placeholder="Enter header color" />
        <ColorField name="header.fontColor" label="Header Font Color" placeholder="Enter header font color" />
        <FontField name="header.font" label="Header Font" placeholder="Enter header font" isOptional />
      </Card>
      <Card title="Footer">
        {footerFields.map((field) => (
          <ElementField key={field.name} {...field} />
        ))}
        <ColorField name="footer.color" label="Footer Color" placeholder="Enter footer color" />
        <ColorField name="footer.fontColor" label="Footer Font Color" placeholder="Enter footer font color" />
        <FontField name="footer.font" label="Footer Font" placeholder="Enter footer font" isOptional />
      </Card>
      <Card title="Miscellaneous">
        <ColorField
          name="miscellaneous.documentBgColor"
          label="Document Background Color"
          placeholder="Enter document background color"
        />
        <ColorField
          name="miscellaneous.bodyFontColor"
          label="Document Body Font Color"
          placeholder="Enter body font color"
        />
        <FontField name="miscellaneous.headingFont" label="Heading Font" placeholder="Enter heading font" />
        <FontField name="miscellaneous.bodyFont" label="Body Font" placeholder="Enter body font" />
      </Card>
    </>
  );
}

const Card = ({ title, children }: { title: string; children: ReactNode }) => (
  <Paper variant="outlined" component="section" aria-label={title} sx={{ p: 2, mb: 2 }}>
    <Typography variant="h5" component="h3" sx={{ mb: 2 }}>
      {title}
    </Typography>
    <Stack sx={{ gap: 2.5 }}>{children}</Stack>
  </Paper>
);

interface FieldProps {
  name: string;
  label: string;
  placeholder: string;
}

/** Text with a switch that leaves it out without losing it. */
function ElementField({ name, label, placeholder }: FieldProps) {
  return (
    <Box>
      <Stack direction="row" sx={{ alignItems: 'center', justifyContent: 'space-between', mb: 1 }}>
        <FieldLabel htmlFor={name} sx={{ mb: 0 }}>
          {label}
        </FieldLabel>
        <RHFSwitch name={`${name}.isEnabled`} aria-label={`Show ${label}`} />
      </Stack>
      <RHFTextField id={name} name={`${name}.value`} size="small" placeholder={placeholder} />
    </Box>
  );
}

const LOW_MENU = { slotProps: { paper: { sx: { maxHeight: 150 } } } };

function FontField({ isOptional = false, label, ...field }: FieldProps & { isOptional?: boolean }) {
  return (
    <Box>
      <FieldLabel>{label}</FieldLabel>
      <RHFSelect {...field} size="small" aria-label={label} menuProps={LOW_MENU}>
        {isOptional && <MenuItem value="">-- None --</MenuItem>}
        {brandingFonts.map((font) => (
          <MenuItem key={font} value={font} sx={{ fontFamily: font }}>
            {font}
          </MenuItem>
        ))}
      </RHFSelect>
    </Box>
  );
}
