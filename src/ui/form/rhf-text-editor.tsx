import { FormHelperText } from '@mui/material';
import { Editor, type EditorProps } from '../editor/editor.tsx';
import { useBoundField } from './bound-field.ts';

interface RHFTextEditorProps extends Omit<EditorProps, 'content' | 'isInserted' | 'onChange'> {
  name: string;
}

/** Form field with a rich-text editor; its value is HTML. */
export function RHFTextEditor({ name, ...editor }: RHFTextEditorProps) {
  const { field, fieldState, isInvalid, message } = useBoundField(name, editor.disabled);
  return (
    <div>
      {/* A text that nobody has stored yet was not read anew, but put in by a button of the form. */}
      <Editor
        {...editor}
        content={field.value ?? ''}
        isInserted={fieldState.isDirty}
        onChange={field.onChange}
      />
      {message && <FormHelperText error={isInvalid}>{message}</FormHelperText>}
    </div>
  );
}
