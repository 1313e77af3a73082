import { Button, Checkbox, FormControlLabel, Stack } from '@mui/material';
import { useRef, useState } from 'react';
import { createRoot } from 'react-dom/client';
import { AlertProvider, useAlertContext } from '../../src/ui/alerts.tsx';
import { useCopyToClipboard } from '../../src/ui/clipboard/clipboard.ts';
import { Editor, type EditorAccess } from '../../src/ui/editor/editor.tsx';
import { FileDropzone } from '../../src/ui/file-dropzone.tsx';
import { ThemeProvider } from '../../src/ui/theme-provider.tsx';

const SAVED = 'saved-text';

/** The shared editing tools as a screen uses them: the text is saved and opened again with a reload. */
function EditingPage() {
  const { showAlert } = useAlertContext();
  const [content, setContent] = useState(localStorage.getItem(SAVED) ?? '');
  const [isSlow, setIsSlow] = useState(false);
  const [isLocked, setIsLocked] = useState(false);
  const [isUploaded, setIsUploaded] = useState(false);
  const [file, setFile] = useState<File>();
  const [, copy] = useCopyToClipboard();
  const editor = useRef<EditorAccess>(null);

  /** Takes a change; a slow page gives it back after a while, as screens do that show what was saved. */
  const change = (html: string) => {
    if (isSlow) setTimeout(() => setContent(html), 200);
    else setContent(html);
  };
  const copyAll = async () => {
    const copied = await copy(content);
    showAlert(copied ? 'Copied to clipboard' : 'Failed to copy to clipboard', copied ? 'success' : 'error');
  };

  return (
    <Stack spacing={2} sx={{ p: 2, maxWidth: 900, mx: 'auto' }}>
      <Editor
        label="Notes"
        content={content}
        onChange={change}
        reference={editor}
        charLimit={400}
        placeholder="Write something"
        disabled={isLocked}
        style={{ height: 300 }}
      />
      <Stack direction="row" spacing={1} sx={{ flexWrap: 'wrap' }}>
        <Button variant="contained" onClick={() => localStorage.setItem(SAVED, content)}>
          Save
        </Button>
        <FormControlLabel control={<Checkbox onChange={(_, slow) => setIsSlow(slow)} />} label="Slow owner" />
        <Button onClick={copyAll}>Copy</Button>
        <Button onClick={() => setIsLocked(!isLocked)}>Lock</Button>
        <Button onClick={() => setContent('<p>Written by someone else</p>')}>Replace</Button>
      </Stack>
      <textarea aria-label="Plain field" rows={6} />
      {/* biome-ignore lint/a11y/useSemanticElements: a field of another application that takes formatting */}
      <div
        contentEditable
        role="textbox"
        tabIndex={0}
        aria-label="Rich field"
        style={{ border: '1px solid', minHeight: 60 }}
      />
      <FileDropzone isUploaded={isUploaded} setIsUploaded={setIsUploaded} onFileSelected={setFile} />
      <output aria-label="Selected file">{file?.name}</output>
    </Stack>
  );
}

createRoot(document.getElementById('root')!).render(
  <ThemeProvider>
    <AlertProvider>
      <EditingPage />
    </AlertProvider>
  </ThemeProvider>,
);
