/** The digits of a mobile number. Pasted ones come with spaces, dashes and the country's code. */
export const typedNumber = (text: string) =>
  text
    .replace(/\D/g, '')
    .replace(/^(00)?86(?=1\d{10}$)/, '')
    .slice(0, 11)
