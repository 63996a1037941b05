#pragma once

struct ssl_st;

namespace server {

// Makes a TLS connection keep what its non-blocking socket doesn't take, so that every write succeeds as a whole.
// Otherwise libwebsockets would keep the rest, and 4.1 can then spin for ever: it closes a connection only after such
// output, and polls meanwhile for input that it no longer reads.
void KeepUnsentOutput(ssl_st* tls);

// Sends as much of it as the socket takes. Returns whether nothing is left.
bool SendKeptOutput(ssl_st* tls);

}   // namespace server
