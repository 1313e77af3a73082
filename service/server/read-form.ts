/** Field of a form: its name with a text, or with a file. */
type Field = [name: string, value: string | { bytes: Uint8Array<ArrayBuffer>; name: string; type: string }];

/** Fields of a form as they were sent; undefined for what is none. */
export async function readForm(sent: Uint8Array<ArrayBuffer>, type: string): Promise<Field[] | undefined> {
  const answer = new Response(sent, { headers: { 'content-type': type } });
  const form = await answer.formData().catch(() => undefined);
  return (
    form &&
    Promise.all(
      [...form].map(async ([key, value]): Promise<Field> => {
        if (typeof value === 'string') return [key, value];
        return [
          key,
          { bytes: new Uint8Array(await value.arrayBuffer()), name: value.name, type: value.type },
        ];
      }),
    )
  );
}
