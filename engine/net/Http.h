#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

struct HttpTransfer;
using Headers = std::vector<std::pair<std::string, std::string>>;

struct HttpSettings {
  std::string method = "GET", body = {};
  Headers headers = {};
  std::string proxy = {};        // address of a proxy; empty: none
  float patience = 30;           // seconds without a new byte; an answer may take four times that, a long one more
  std::size_t most = 64u << 20;  // bytes of the answer, unpacked; more is a fault
};

// An HTTP request, sent as it is made. Destroying it gives the request up at any time.
class HttpRequest {
 public:
  enum class Fault { None, Network, Timeout };

  explicit HttpRequest(std::string url, HttpSettings settings = {});
  ~HttpRequest();
  HttpRequest(const HttpRequest&) = delete;

  // Turns true while the frame receives, never in the constructor. Failed() and all below it may be asked only then.
  bool IsDone() const;
  float Progress() const;  // 0..1 at any time; unknown length: 0 until done

  Fault Failed() const;
  std::string Error() const;  // text of the fault, or "404 Not Found" from status 400 up; else empty
  int Status() const;
  const std::string& StatusText() const;
  const Headers& AnswerHeaders() const;
  const std::string& Body() const;

 private:
  const std::shared_ptr<HttpTransfer> m_transfer;
};

std::string UrlEncode(std::string_view text);
std::string FormBody(const Headers& fields);  // UTF-8, in order

}  // namespace engine
