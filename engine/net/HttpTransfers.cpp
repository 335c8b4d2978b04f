#include "engine/net/HttpTransfers.h"

#include <curl/curl.h>

#include <algorithm>
#include <chrono>
#include <map>
#include <mutex>
#include <thread>

#include "engine/net/Network.h"

namespace engine {

namespace {

using Fault = HttpRequest::Fault;
using SteadyClock = std::chrono::steady_clock;

constexpr int LongestNapMs = 100;
// A transfer fails once it has taken PatienceForAll times HttpSettings::patience. Each SlowestRate bytes that have
// travelled give it one more second.
constexpr float PatienceForAll = 4, SlowestRate = 4096;
constexpr long MostRedirects = 8, OldestConnection = 3;  // seconds that it has been idle

std::string_view Trimmed(std::string_view text) {
  while (!text.empty() && text.front() == ' ') text.remove_prefix(1);
  while (!text.empty() && (text.back() == '\r' || text.back() == '\n' || text.back() == ' ')) text.remove_suffix(1);
  return text;
}

// One transfer as curl carries it out. Only the thread that runs curl uses it.
class Job {
 public:
  explicit Job(std::shared_ptr<HttpTransfer> transfer) : m_transfer(std::move(transfer)) {}
  ~Job() {
    curl_easy_cleanup(m_curl);
    curl_slist_free_all(m_headers);
  }
  Job(const Job&) = delete;

  CURL* Start(CURLSH* cookies);
  bool IsGivenUp() const { return m_transfer->isGivenUp; }
  bool IsTooSlow() const {
    const auto secondsSince = [now = SteadyClock::now()](SteadyClock::time_point moment) {
      return std::chrono::duration<float>(now - moment).count();
    };
    const float patience = m_transfer->settings.patience;
    return secondsSince(m_heardAt) > patience ||
           secondsSince(m_startedAt) > PatienceForAll * patience + static_cast<float>(m_bytes) / SlowestRate;
  }
  std::shared_ptr<HttpTransfer> Finish(Fault fault, std::string text);

 private:
  static std::size_t TakeBody(const char* data, std::size_t, std::size_t size, Job* job) {
    std::string& body = job->m_transfer->body;
    if (body.size() + size > job->m_transfer->settings.most) return 0;  // makes curl give up
    body.append(data, size);
    return size;
  }
  static std::size_t TakeHeader(const char* data, std::size_t, std::size_t size, Job* job) {
    job->TakeHeader({data, size});
    return size;
  }
  static int Watch(Job* job, curl_off_t whole, curl_off_t got, curl_off_t, curl_off_t sent) {
    if (got + sent != std::exchange(job->m_bytes, got + sent)) job->m_heardAt = SteadyClock::now();
    if (whole > 0) job->m_transfer->progress = static_cast<float>(got) / static_cast<float>(whole);
    return job->IsGivenUp() ? 1 : 0;
  }
  void TakeHeader(std::string_view line);
  void SetContent(const HttpSettings& settings);
  void SetCallbacks();
  template <class T> void Set(CURLoption option, T value) { curl_easy_setopt(m_curl, option, value); }

  const std::shared_ptr<HttpTransfer> m_transfer;
  CURL* const m_curl = curl_easy_init();
  curl_slist* m_headers = nullptr;
  const SteadyClock::time_point m_startedAt = SteadyClock::now();
  SteadyClock::time_point m_heardAt = m_startedAt;
  curl_off_t m_bytes = 0;
};

CURL* Job::Start(CURLSH* cookies) {
  Set(CURLOPT_URL, m_transfer->url.c_str());
  Set(CURLOPT_PROTOCOLS_STR, "http,https");
  Set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
  Set(CURLOPT_HTTP_VERSION, CURL_HTTP_VERSION_1_1);
  Set(CURLOPT_FOLLOWLOCATION, 1L);
  Set(CURLOPT_MAXREDIRS, MostRedirects);
  Set(CURLOPT_ACCEPT_ENCODING, "gzip");
  Set(CURLOPT_PROXY, m_transfer->settings.proxy.c_str());
  Set(CURLOPT_SHARE, cookies);
  Set(CURLOPT_COOKIEFILE, "");
  Set(CURLOPT_NOSIGNAL, 1L);
  Set(CURLOPT_QUICK_EXIT, 1L);  // giving up doesn't wait until the host's address is found
  // An older connection may have died with the network that it was made in, without a word.
  Set(CURLOPT_MAXAGE_CONN, OldestConnection);
  SetContent(m_transfer->settings);
  SetCallbacks();
  return m_curl;
}

void Job::SetContent(const HttpSettings& settings) {
  for (const auto& [name, value] : settings.headers) {
    m_headers = curl_slist_append(m_headers, (name + (value.empty() ? ";" : ": " + value)).c_str());
  }
  const bool hasBody = !settings.body.empty() || settings.method == "POST" || settings.method == "PUT";
  if (hasBody) {
    Set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(settings.body.size()));
    Set(CURLOPT_POSTFIELDS, settings.body.c_str());
    m_headers = curl_slist_append(m_headers, "Expect:");  // else curl would wait for a "100 Continue"
  }
  if (settings.method == "HEAD") {
    Set(CURLOPT_NOBODY, 1L);
  } else if (settings.method != (hasBody ? "POST" : "GET")) {
    Set(CURLOPT_CUSTOMREQUEST, settings.method.c_str());
  }
  Set(CURLOPT_HTTPHEADER, m_headers);
}

void Job::SetCallbacks() {
  Set(CURLOPT_WRITEFUNCTION, static_cast<std::size_t (*)(const char*, std::size_t, std::size_t, Job*)>(TakeBody));
  Set(CURLOPT_WRITEDATA, this);
  Set(CURLOPT_HEADERFUNCTION, static_cast<std::size_t (*)(const char*, std::size_t, std::size_t, Job*)>(TakeHeader));
  Set(CURLOPT_HEADERDATA, this);
  Set(CURLOPT_XFERINFOFUNCTION, Watch);
  Set(CURLOPT_XFERINFODATA, this);
  Set(CURLOPT_NOPROGRESS, 0L);
}

void Job::TakeHeader(std::string_view line) {
  line = Trimmed(line);
  if (line.starts_with("HTTP/")) {  // a redirect brings another status line: "HTTP/1.1 404 Not Found"
    m_transfer->headers.clear();
    m_transfer->body.clear();
    const auto text = line.find(' ', std::min(line.find(' ') + 1, line.size()));
    m_transfer->statusText = text == line.npos ? "" : Trimmed(line.substr(text));
  } else if (const auto colon = line.find(':'); colon != line.npos) {
    m_transfer->headers.emplace_back(line.substr(0, colon), Trimmed(line.substr(colon + 1)));
  }
}

std::shared_ptr<HttpTransfer> Job::Finish(Fault fault, std::string text) {
  long status = 0;
  curl_easy_getinfo(m_curl, CURLINFO_RESPONSE_CODE, &status);
  m_transfer->status = static_cast<int>(status);
  m_transfer->fault = fault;
  m_transfer->faultText = std::move(text);
  return m_transfer;
}

}  // namespace

struct HttpTransfers::Curl {
  Curl() : thread([this] { Run(); }) {}
  ~Curl() {
    isEnding = true;
    curl_multi_wakeup(multi);
    thread.join();
    jobs.clear();
    curl_multi_cleanup(multi);
    curl_share_cleanup(cookies);
  }

  void Run();
  void StartNew();
  void FinishEnded();
  void DropSlow();
  void End(CURL* curl, Fault fault, std::string text);

  CURLM* const multi = curl_multi_init();
  CURLSH* const cookies = curl_share_init();
  std::map<CURL*, std::unique_ptr<Job>> jobs;
  std::atomic<bool> isEnding = false;
  std::mutex mutex;
  std::vector<std::shared_ptr<HttpTransfer>> started, ended;
  std::thread thread;
};

void HttpTransfers::Curl::Run() {
  curl_share_setopt(cookies, CURLSHOPT_SHARE, CURL_LOCK_DATA_COOKIE);  // without locks: only one thread uses them
  while (!isEnding) {
    StartNew();
    int running = 0;
    curl_multi_perform(multi, &running);
    FinishEnded();
    DropSlow();
    curl_multi_poll(multi, nullptr, 0, jobs.empty() ? 60'000 : LongestNapMs, nullptr);
  }
  for (const auto& [curl, job] : jobs) curl_multi_remove_handle(multi, curl);
}

void HttpTransfers::Curl::StartNew() {
  const std::lock_guard lock(mutex);
  for (auto& transfer : started) {
    auto job = std::make_unique<Job>(std::move(transfer));
    CURL* curl = job->Start(cookies);
    jobs[curl] = std::move(job);
    curl_multi_add_handle(multi, curl);
  }
  started.clear();
}

void HttpTransfers::Curl::FinishEnded() {
  int left = 0;
  while (const CURLMsg* message = curl_multi_info_read(multi, &left)) {
    if (message->msg != CURLMSG_DONE) continue;
    const CURLcode result = message->data.result;
    const Fault fault = result == CURLE_OK                   ? Fault::None
                        : result == CURLE_OPERATION_TIMEDOUT ? Fault::Timeout
                                                             : Fault::Network;
    End(message->easy_handle, fault, result == CURLE_OK ? "" : curl_easy_strerror(result));
  }
}

// Ends transfers that are too slow, or that the game has given up.
void HttpTransfers::Curl::DropSlow() {
  std::vector<CURL*> slow;
  for (const auto& [curl, job] : jobs) {
    if (job->IsGivenUp() || job->IsTooSlow()) slow.push_back(curl);
  }
  for (CURL* curl : slow) End(curl, Fault::Timeout, "No answer in time");
}

void HttpTransfers::Curl::End(CURL* curl, Fault fault, std::string text) {
  curl_multi_remove_handle(multi, curl);
  const auto job = jobs.extract(curl);
  const std::lock_guard lock(mutex);
  ended.push_back(job.mapped()->Finish(fault, std::move(text)));
}

HttpTransfers::HttpTransfers() = default;
HttpTransfers::~HttpTransfers() = default;

void HttpTransfers::Start(std::shared_ptr<HttpTransfer> transfer) {
  const auto place = Network::Current().servers.Find(transfer->url);
  if (!place || place->here) {
    m_forHere.push_back(std::move(transfer));
    return;
  }
  transfer->url = place->address;
  if (!m_curl) m_curl = std::make_unique<Curl>();
  {
    const std::lock_guard lock(m_curl->mutex);
    m_curl->started.push_back(std::move(transfer));
  }
  curl_multi_wakeup(m_curl->multi);
}

void HttpTransfers::Receive() {
  AskServersHere();
  if (!m_curl) return;
  std::vector<std::shared_ptr<HttpTransfer>> ended;
  {
    const std::lock_guard lock(m_curl->mutex);
    ended.swap(m_curl->ended);
  }
  for (const auto& transfer : ended) transfer->isDone = true;
}

void HttpTransfers::AskServersHere() {
  for (const auto& transfer : std::exchange(m_forHere, {})) {
    if (const auto place = Network::Current().servers.Find(transfer->url); place && place->here) {
      Answer answer = place->here->Get(place->address);
      transfer->status = answer.status;
      transfer->statusText = answer.status < 400 ? "OK" : answer.status == 404 ? "Not Found" : "Error";
      transfer->headers = {{"Content-Type", std::move(answer.type)}};
      transfer->body = std::move(answer.body);
    } else {
      transfer->fault = Fault::Network;
      transfer->faultText = "There is no server of that name";
    }
    transfer->isDone = true;
  }
}

}  // namespace engine
