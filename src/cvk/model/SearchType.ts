/** What a search for users looks at. */
export enum SearchType {
  General = 0,
  NameOrMobile = 1,
  Name = 2,
  Mobile = 3,
}
