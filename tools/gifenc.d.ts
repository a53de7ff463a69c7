declare module 'gifenc'
