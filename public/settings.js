// Settings of a deployment, read before the app starts. Without any, the server that this page comes from does
// everything. Any field of src/base/config.ts can be given:
// { SERVER: 'app.example.com', SERVER_IM: 'im.example.com' }
// SERVER is asked at port 9500, by https, and has to allow the origin of this page. SERVER_IM takes no port. The app
// needs a name or a port of its own: it doesn't run below a path, as at example.com/chat/.
// Browsers have to be allowed to keep what lies in `assets` for good ("immutable"), or nothing opens without a network.
// Pictures, sounds and films are shown only from servers that are named here.
globalThis.__TESSALY__ = {}
