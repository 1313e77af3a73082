import FormHelperText from '@mui/material/FormHelperText';
import { useController } from 'react-hook-form';
import { Editor, type EditorProps } from '../editor/editor.tsx';

interface RHFTextEditorProps extends Omit<EditorProps, 'content' | 'onChange'> {
  name: string;
}

/** The rich-text editor of a form's field, whose value is HTML. */
export function RHFTextEditor({ name, ...editor }: RHFTextEditorProps) {
  const { field, fieldState } = useController({ name, defaultValue: '' });
  return (
    <div>
      <Editor {...editor} content={field.value ?? ''} onChange={field.onChange} />
      {fieldState.error && <FormHelperText error>{fieldState.error.message}</FormHelperText>}
    </div>
  );
}
