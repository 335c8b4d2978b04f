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
  std::string proxy = {};  // address of a proxy; empty: none
  // The request fails after so many seconds without a byte. It also fails if all of it takes four times as long; a
  // large one may take longer.
  float patience = 30;
  std::size_t most = 64u << 20;  // bytes of the answer, unpacked; more is a fault
};

// An HTTP request. The constructor sends it; the destructor gives it up if it isn't done.
class HttpRequest {
 public:
  enum class Fault { None, Network, Timeout };

  explicit HttpRequest(std::string url, HttpSettings settings = {});
  ~HttpRequest();
  HttpRequest(const HttpRequest&) = delete;

  // Turns true in Phase::Receive, never in the constructor. Failed() and all below it may be asked only once this is
  // true.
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
std::string FormBody(const Headers& fields);  // "name=value&...", encoded for a URL

}  // namespace engine
