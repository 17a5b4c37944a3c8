/** What any of these finds. */
export const oneOf = (flags: string, forms: RegExp[]) =>
  new RegExp(forms.map(({ source }) => source).join('|'), flags)
