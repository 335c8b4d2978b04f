#pragma once
#include <atomic>
#include <memory>
#include <string>
#include <vector>

#include "engine/net/Http.h"

namespace engine {

// One request, shared by its HttpRequest and by the thread that carries it out.
struct HttpTransfer {
  std::string url;
  HttpSettings settings;

  std::atomic<float> progress = 0;
  std::atomic<bool> isGivenUp = false;

  // The thread's until the transfer is handed over, then the game's.
  HttpRequest::Fault fault = HttpRequest::Fault::None;
  std::string faultText, statusText, body;
  int status = 0;
  Headers headers;

  bool isDone = false;  // the game's
};

// All HTTP requests of the process. One thread, started at the first request, carries them out.
class HttpTransfers {
 public:
  HttpTransfers();
  ~HttpTransfers();

  void Start(std::shared_ptr<HttpTransfer> transfer);
  void Receive();  // those that have ended turn done

 private:
  struct Curl;
  void AskServersHere();

  std::vector<std::shared_ptr<HttpTransfer>> m_forHere;  // for servers in this process
  std::unique_ptr<Curl> m_curl;
};

}  // namespace engine
