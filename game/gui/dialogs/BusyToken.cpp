#include "game/gui/dialogs/BusyToken.h"

#include <utility>

#include "game/foundation/TheGame.h"
#include "game/gui/dialogs/ScreenMessage.h"

namespace game {

BusyToken::BusyToken(std::string_view text) {
  const Ref<IGuiManager> manager = TheGame::ioc().getClass<IGuiManager>();
  if (manager) m_messages = manager->TryGetOrCreate<ScreenMessage>(DisplayMode::Persistent);
  if (m_messages) m_messages->ShowConnection(true, text);
}

BusyToken::~BusyToken() {
  if (m_messages) m_messages->ShowConnection(false, {});
}

BusyToken::BusyToken(BusyToken&& other) noexcept : m_messages(std::exchange(other.m_messages, nullptr)) {}

BusyToken& BusyToken::operator=(BusyToken&& other) noexcept {
  std::swap(m_messages, other.m_messages);
  return *this;
}

}  // namespace game
