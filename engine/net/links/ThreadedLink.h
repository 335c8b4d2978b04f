#pragma once
#include <atomic>
#include <chrono>
#include <deque>
#include <future>
#include <mutex>
#include <optional>
#include <thread>

#include "engine/net/Link.h"

namespace engine {

// A link with a thread of its own. Holds the state and the packets that this thread hands to the game.
class ThreadedLink : public Link {
 public:
  // The link counts as open until all packets have been taken that came before its end.
  State Now() const override {
    const std::lock_guard lock(m_mutex);
    return m_state > State::Open && !m_arrived.empty() ? State::Open : m_state;
  }
  std::optional<Packet> Receive() override {
    const std::lock_guard lock(m_mutex);
    if (m_arrived.empty()) return std::nullopt;
    Packet packet = std::move(m_arrived.front());
    m_arrived.pop_front();
    return packet;
  }

 protected:
  static constexpr int FarewellMs = 200;

  void Become(State state) {
    const std::lock_guard lock(m_mutex);
    if (m_state < State::Ended) m_state = state;
  }
  void Deliver(Packet packet) {
    const std::lock_guard lock(m_mutex);
    m_arrived.push_back(std::move(packet));
  }

  // Gives what `find` returns: where a host is. That can take a minute and can't be stopped, so a thread of its own
  // does it. None: the link has been given up meanwhile, and that thread left behind.
  template <class Find> auto LookUp(Find find) const -> std::optional<decltype(find())> {
    std::packaged_task<decltype(find())()> task(std::move(find));
    auto found = task.get_future();
    std::thread(std::move(task)).detach();
    while (!m_isGivenUp) {
      if (found.wait_for(std::chrono::milliseconds(10)) == std::future_status::ready) return found.get();
    }
    return std::nullopt;
  }

  std::atomic<bool> m_isGivenUp = false;  // the game needs the link no more

 private:
  mutable std::mutex m_mutex;
  State m_state = State::Opening;
  std::deque<Packet> m_arrived;
};

}  // namespace engine
