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

  // Belongs to the thread until the transfer is handed over, then to the game.
  HttpRequest::Fault fault = HttpRequest::Fault::None;
  std::string faultText, statusText, body;
  int status = 0;
  Headers headers;

  bool isDone = false;  // only the game uses it
};

// All HTTP requests of the process. One thread, started at the first request, carries them out.
class HttpTransfers {
 public:
  HttpTransfers();
  ~HttpTransfers();

  void Start(std::shared_ptr<HttpTransfer> transfer);
  void Receive();  // turns those done that have ended

 private:
  struct Curl;
  void AskServersHere();

  std::vector<std::shared_ptr<HttpTransfer>> m_forHere;  // for servers in this process
  std::unique_ptr<Curl> m_curl;
};

}  // namespace engine
