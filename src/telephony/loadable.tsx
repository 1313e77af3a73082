import type { ReactNode } from 'react';

export const Loadable = (props: { loading: boolean; placeholder: ReactNode; children: ReactNode }) =>
  props.loading ? props.placeholder : props.children;
