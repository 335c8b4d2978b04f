#include "engine/net/Http.h"

#include "engine/net/Network.h"

namespace engine {

HttpRequest::HttpRequest(std::string url, HttpSettings settings) : m_transfer(std::make_shared<HttpTransfer>()) {
  HttpTransfers& transfers = Network::Current().http;
  m_transfer->url = std::move(url);
  m_transfer->settings = std::move(settings);
  transfers.Start(m_transfer);
}

HttpRequest::~HttpRequest() { m_transfer->isGivenUp = true; }

bool HttpRequest::IsDone() const { return m_transfer->isDone; }
float HttpRequest::Progress() const { return m_transfer->isDone ? 1 : m_transfer->progress.load(); }
HttpRequest::Fault HttpRequest::Failed() const { return IsDone() ? m_transfer->fault : Fault::None; }

std::string HttpRequest::Error() const {
  if (Failed() != Fault::None) return m_transfer->faultText;
  return Status() >= 400 ? std::to_string(Status()) + " " + StatusText() : "";
}

int HttpRequest::Status() const { return IsDone() ? m_transfer->status : 0; }

namespace {

template <class T> const T& OnceDone(const HttpTransfer& transfer, const T& value) {
  static const T nothing;
  return transfer.isDone ? value : nothing;
}

}  // namespace

const std::string& HttpRequest::StatusText() const { return OnceDone(*m_transfer, m_transfer->statusText); }
const Headers& HttpRequest::AnswerHeaders() const { return OnceDone(*m_transfer, m_transfer->headers); }
const std::string& HttpRequest::Body() const { return OnceDone(*m_transfer, m_transfer->body); }

std::string UrlEncode(std::string_view text) {
  constexpr std::string_view digits = "0123456789ABCDEF", plain = "-._~";
  std::string encoded;
  for (const char c : text) {
    const auto byte = static_cast<unsigned char>(c);
    const bool isPlain =
        (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || plain.find(c) != plain.npos;
    if (isPlain) {
      encoded += c;
    } else {
      encoded += {'%', digits[byte >> 4], digits[byte & 15]};
    }
  }
  return encoded;
}

std::string FormBody(const Headers& fields) {
  std::string body;
  for (const auto& [name, value] : fields) {
    if (!body.empty()) body += '&';
    body += UrlEncode(name) + '=' + UrlEncode(value);
  }
  return body;
}

}  // namespace engine
