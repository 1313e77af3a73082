// @vitest-environment happy-dom
import { yupResolver } from '@hookform/resolvers/yup';
import { MenuItem } from '@mui/material';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import type { ReactNode } from 'react';
import { type FieldValues, type UseFormReturn, useForm } from 'react-hook-form';
import { afterEach, expect, test, vi } from 'vitest';
import * as yup from 'yup';
import { FormProvider } from './form-provider.tsx';
import { RHFMultiCheckbox } from './rhf-multi-checkbox.tsx';
import { RHFSelect } from './rhf-select.tsx';
import { RHFTextField } from './rhf-text-field.tsx';
import './unique-rule.ts';

afterEach(cleanup);

let form: UseFormReturn<FieldValues>;
const onSubmit = vi.fn();

function Form({ values, rules, children }: { values: FieldValues; rules?: yup.Schema; children: ReactNode }) {
  const methods = useForm<FieldValues>({
    defaultValues: values,
    resolver: rules && yupResolver(rules as yup.ObjectSchema<FieldValues>),
  });
  form = methods;
  return (
    <FormProvider methods={methods} onSubmit={onSubmit} aria-label="form">
      {children}
    </FormProvider>
  );
}

const submit = () => act(async () => void fireEvent.submit(screen.getByRole('form')));

test('a form is sent only when its rules pass, and each field tells its first broken rule', async () => {
  const rules = yup.object({ email: yup.string().label('Email').email().required() });
  render(
    <Form values={{ email: '' }} rules={rules}>
      <RHFTextField name="email" label="Email" />
    </Form>,
  );
  await submit();
  expect(screen.getByText('Email is a required field')).toBeTruthy();
  expect(onSubmit).not.toHaveBeenCalled();

  // A button beside the field can fill it too.
  await act(async () => form.setValue('email', 'ana@noterra.example'));
  expect(screen.queryByText('Email is a required field')).toBeNull();
  await submit();
  expect(onSubmit).toHaveBeenCalledExactlyOnceWith({ email: 'ana@noterra.example' });
});

test('a select shows the placeholder, the label of its value, or the value itself', () => {
  const placeholderOptions = { label: 'Choose a type', options: [{ label: 'Candidate', value: 'c' }] };
  const select = (values: FieldValues) =>
    render(
      <Form values={values}>
        <RHFSelect name="type" placeholderOptions={placeholderOptions}>
          <MenuItem value="c">Candidate (person)</MenuItem>
        </RHFSelect>
      </Form>,
    );
  for (const [values, shown] of [
    [{}, 'Choose a type'],
    [{ type: 'c' }, 'Candidate'],
    [{ type: 'gone' }, 'gone'],
  ] as const) {
    select(values);
    expect(screen.getByRole('combobox').textContent).toBe(shown);
    cleanup();
  }
});

test('the item without a value clears a multiple select', () => {
  render(
    <Form values={{ tags: ['a'] }}>
      <RHFSelect name="tags" multiple>
        <MenuItem>None</MenuItem>
        <MenuItem value="a">A</MenuItem>
      </RHFSelect>
    </Form>,
  );
  fireEvent.mouseDown(screen.getByRole('combobox'));
  fireEvent.click(screen.getByRole('option', { name: 'None' }));
  expect(form.getValues('tags')).toEqual([]);
});

test('ticking appends the value, unticking removes it', () => {
  const options = [
    { label: 'A', value: 'a' },
    { label: 'B', value: 'b' },
  ];
  render(
    <Form values={{}}>
      <RHFMultiCheckbox name="tags" options={options} />
    </Form>,
  );
  for (const name of ['B', 'A']) fireEvent.click(screen.getByRole('checkbox', { name }));
  expect(form.getValues('tags')).toEqual(['b', 'a']);
  fireEvent.click(screen.getByRole('checkbox', { name: 'B' }));
  expect(form.getValues('tags')).toEqual(['a']);
});

test('a list may be asked for unique names', async () => {
  const list = yup
    .array()
    .of(yup.object({ name: yup.string() }))
    .unique('Names must differ', ({ name }) => name);
  const named = (...names: string[]) => names.map((name) => ({ name }));
  await expect(list.isValid(named('Skills', 'skills'))).resolves.toBe(true);
  await expect(list.isValid(undefined)).resolves.toBe(true);
  await expect(list.validate(named('Skills', 'Salary', 'Skills'))).rejects.toMatchObject({
    errors: ['Names must differ'],
  });
});
