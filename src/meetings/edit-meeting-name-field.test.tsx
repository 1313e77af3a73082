// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, it } from 'vitest';
import { EditMeetingNameField } from './edit-meeting-name-field.tsx';

afterEach(cleanup);

it('saves one name after the other, also one that is set back while the first is being saved', async () => {
  const sent: string[] = [];
  const answers: (() => void)[] = [];
  const onRename = (name: string) => {
    sent.push(name);
    return new Promise<void>((resolve) => answers.push(resolve));
  };
  const field = (meetingDescription: string) => (
    <EditMeetingNameField
      {...{ meetingDescription, onRename, isDescriptionGenerated: false, onMissingName: () => {} }}
    />
  );
  const { rerender } = render(field('Alpha'));
  const input = screen.getByRole<HTMLInputElement>('textbox');
  const enter = (name: string) =>
    act(async () => {
      fireEvent.change(input, { target: { value: name } });
      fireEvent.keyDown(input, { key: 'Enter' });
    });
  await enter('Beta');
  await enter('Alpha');
  expect(sent).toEqual(['Beta']);
  rerender(field('Beta'));
  await act(async () => answers[0]?.());
  expect([sent, input.value]).toEqual([['Beta', 'Alpha'], 'Alpha']);
  rerender(field('Alpha'));
  await act(async () => answers[1]?.());
  rerender(field('Of a colleague'));
  expect(input.value).toBe('Of a colleague');
});
