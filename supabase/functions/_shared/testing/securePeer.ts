/*
 * Runs an https server on the loopback address that records each request and answers with what the
 * given callback returns. The certificate is made at start and handed back with the address, so a
 * client can trust this one server. `received` is the very array that the server pushes to, so it
 * keeps growing after the function has returned.
 */
import { createSecureServer } from 'node:http2';
import type { AddressInfo } from 'node:net';
import selfsigned from 'selfsigned';

export interface ReceivedRequest {
  path: string;
  headers: Record<string, string | string[] | undefined>;
  body: Buffer;
}

interface PeerAnswer {
  status: number;
  headers?: Record<string, string>;
  text?: string;
}

export interface SecurePeer {
  address: string;
  /** To be trusted by whoever calls the peer. */
  certificate: string;
  received: ReceivedRequest[];
  close(): Promise<void>;
}

/** A service of somebody else's, on this machine: https with HTTP/1 and HTTP/2, and a certificate of its own. */
export async function startSecurePeer(answer: (request: ReceivedRequest) => PeerAnswer): Promise<SecurePeer> {
  // Clients that connect by IP address look for it among the alternative names, so the common name
  // alone would not do.
  const { private: key, cert } = await selfsigned.generate([{ name: 'commonName', value: '127.0.0.1' }], {
    algorithm: 'sha256',
    extensions: [{ name: 'subjectAltName', altNames: [{ type: 7, ip: '127.0.0.1' }] }],
  });
  const received: ReceivedRequest[] = [];
  const server = createSecureServer({ key, cert, allowHTTP1: true }, async (request, response) => {
    const parts: Buffer[] = [];
    // The body is read to its end first, so `answer` sees it whole; without a body it gets an
    // empty buffer.
    for await (const part of request) parts.push(part);
    const got = { path: request.url, headers: request.headers, body: Buffer.concat(parts) };
    received.push(got);
    const { status, headers = {}, text = '' } = answer(got);
    response.statusCode = status;
    for (const [name, value] of Object.entries(headers)) response.setHeader(name, value);
    response.end(text);
  });
  // Port 0 lets the system pick a free one, which is known only once the server listens.
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  return {
    address: `https://127.0.0.1:${(server.address() as AddressInfo).port}`,
    certificate: cert,
    received,
    close: () => new Promise((resolve) => server.close(() => resolve())),
  };
}
