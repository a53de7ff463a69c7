// Settings of a deployment, read before the app starts. Without any, the server that this page comes from does
// everything. Any field of src/base/config.ts can be given:
// { SERVER: 'app.example.com', SERVER_IM: 'im.example.com' }
// Pictures, sounds and films are shown only from servers that are named here.
globalThis.__TESSALY__ = {}
