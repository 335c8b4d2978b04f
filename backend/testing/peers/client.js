// node client.js URL: the reference client. Each line that comes in, "NAME JSON", is emitted; events are printed in the
// same form.
const { io } = require('socket.io-client');
const socket = io(process.argv[2], { transports: ['websocket'], reconnection: false });
const print = (name, data = '') => console.log(name, JSON.stringify(data));

socket.on('connect', () => print('connected'));
socket.on('disconnect', (why) => print('disconnected', why));
socket.on('connect_error', (error) => print('failed', error.message));
socket.onAny(print);
require('readline').createInterface({ input: process.stdin }).on('line', (line) => {
  const space = line.indexOf(' ');
  socket.emit(line.slice(0, space), JSON.parse(line.slice(space + 1)));
});
