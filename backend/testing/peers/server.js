// node server.js PACKAGE PORT: a reference server. Each line that comes in, "NAME JSON", goes to everybody, and
// "disconnect" ends the connections; events are printed in the same form.
const [, , name, port] = process.argv;
const library = require(name);
const http = require('http').createServer();
const settings = { pingInterval: 300, pingTimeout: 2000 };
const io = library.Server ? new library.Server(http, settings) : library(http, settings);
const print = (what, data = '') => console.log(what, JSON.stringify(data));

const sockets = new Set();
io.on('connection', (socket) => {
  sockets.add(socket);
  print('connected');
  socket.use(([event, data], next) => (print(event, data), next()));
  socket.on('disconnect', () => (sockets.delete(socket), print('disconnected')));
});
http.listen(+port, '127.0.0.1', () => print('ready'));
require('readline').createInterface({ input: process.stdin }).on('line', (line) => {
  if (line === 'disconnect') return sockets.forEach((socket) => socket.disconnect(true));
  const space = line.indexOf(' ');
  sockets.forEach((socket) => socket.emit(line.slice(0, space), JSON.parse(line.slice(space + 1))));
});
