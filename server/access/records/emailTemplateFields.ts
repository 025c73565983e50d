/*
 * Describes a stored e-mail template: settings for the whole message plus an ordered list of
 * content blocks. Each block is one flat record told apart by its type, and the template map pulls
 * it in through blocks. Fixed choices such as style or alignment are spelled out as literal lists,
 * so a new option has to be added here as well as in the record type.
 */
import type { EmailBlock, EmailFooterLink, EmailTemplate } from '@/core/records/messages'
import {
  all,
  either,
  type FieldTypes,
  flag,
  listOf,
  longText,
  longTexts,
  number,
  oneOf,
  optional,
  record,
  text,
  texts,
} from '../fieldTypes'

/**
 * Accepts both 600 and '600', so code reading these fields must cope with either form. It is
 * unrelated to the block key also called size, which takes only 'big' or 'small'.
 */
const size = either(text, number)

/**
 * Only type is required; the nine kinds share all the other keys, and nothing here ties a key such
 * as buttonStyle to one kind.
 */
const block = record<EmailBlock>({
  type: oneOf('eyebrow', 'heading', 'text', 'image', 'numbered', 'card', 'button', 'divider', 'spacer'),
  ...optional({
    ...texts('id', 'alt'),
    ...longTexts('content', 'url', 'title', 'desc', 'text'),
    ...all(size, 'imageWidth', 'number', 'height'),
    align: oneOf('left', 'center', 'right', 'justify'),
    color: oneOf('accent', 'second'),
    size: oneOf('big', 'small'),
    weight: oneOf('normal', 'bold'),
    textSize: oneOf('small', 'normal', 'lead', 'title'),
    textWeight: oneOf('light', 'normal', 'bold', 'black'),
    layout: oneOf('full', 'left', 'right'),
    markerStyle: oneOf('plain', 'plainDark', 'circle', 'square'),
    buttonStyle: oneOf('square', 'rounded', 'pill', 'outline', 'link'),
    fullWidth: flag,
  }),
})

/**
 * Every top-level key is optional, but entries inside the lists are stricter: a footer link needs
 * its label and a block its type.
 */
export const emailTemplateFields: FieldTypes<EmailTemplate> = optional({
  ...texts('subject', 'subjectB'),
  ...longTexts('preheader', 'brandName', 'brandTagline', 'logoUrl', 'mainHeadline'),
  ...texts('secondColor', 'projectName', 'projectId'),
  ...longTexts('footerCompany', 'footerText'),
  ...all(size, 'width', 'logoWidth'),
  ...all(oneOf('left', 'center', 'right'), 'logoAlign', 'headlineAlign'),
  style: oneOf('editorial', 'light', 'dark'),
  fontFamily: oneOf('sans', 'serif'),
  accentColor: oneOf('default', 'blue', 'green', 'orange', 'gold', 'purple', 'teal', 'magenta'),
  footerLinks: listOf(record<EmailFooterLink>({ label: text, ...optional({ url: longText }) })),
  blocks: listOf(block),
})
