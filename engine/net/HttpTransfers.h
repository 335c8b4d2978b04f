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

  // The answer, which the game may read only once `isDone`.
  HttpRequest::Fault fault = HttpRequest::Fault::None;
  std::string faultText, statusText, body;
  int status = 0;
  Headers headers;

  bool isDone = false;  // only the game's thread uses it
};

// All HTTP requests of the process. One thread carries out those to other processes; the first of them starts it.
class HttpTransfers {
 public:
  HttpTransfers();
  ~HttpTransfers();

  void Start(std::shared_ptr<HttpTransfer> transfer);
  void Receive();  // marks ended transfers as done

 private:
  struct Curl;
  void AskServersHere();

  // Requests to servers in this process, and to "server://" names that no server has. AskServersHere answers them.
  std::vector<std::shared_ptr<HttpTransfer>> m_forHere;
  std::unique_ptr<Curl> m_curl;
};

}  // namespace engine
