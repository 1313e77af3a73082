import { FormHelperText } from '@mui/material';
import { Editor, type EditorProps } from '../editor/editor.tsx';
import { useBoundField } from './bound-field.ts';

interface RHFTextEditorProps extends Omit<EditorProps, 'content' | 'onChange'> {
  name: string;
}

/** Form field with a rich-text editor; its value is HTML. */
export function RHFTextEditor({ name, ...editor }: RHFTextEditorProps) {
  const { field, isInvalid, message } = useBoundField(name, editor.disabled);
  return (
    <div>
      <Editor {...editor} content={field.value ?? ''} onChange={field.onChange} />
      {message && <FormHelperText error={isInvalid}>{message}</FormHelperText>}
    </div>
  );
}
