#include "game/foundation/ControllersManager.h"
#include "game/foundation/ServiceTables.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/gui/Presenters.h"
#include "game/gui/dialogs/SimpleDialog.h"
#include "game/meta/server/ErrorData.h"
#include "game/services/StatisticSystem.h"
#include "game/session/IConnectionController.h"

namespace game {
namespace {

// Shows one error at a time. Others that come meanwhile aren't shown, but once the dialog is done, their handlers are
// called, too: one of them may have to connect again.
class ErrorListener final : public Tracked, public IErrorListener {
 public:
  explicit ErrorListener(Ref<IGuiManager> guiManager) : m_guiManager(guiManager) {}

  void init() override {
    TheGame::ioc().getClass<IDisconnectionDialogPresenter>();  // makes the presenter, which listens from now on
    Broadcaster::On<ErrorData>() -= {this, &ErrorListener::ShowMessage};
    Broadcaster::On<ErrorData>() += {this, &ErrorListener::ShowMessage};
  }

 private:
  void ShowMessage(const ErrorData& error) {
    if (!m_guiManager) return;
    m_waysOn.push_back(error.Handler);
    if (m_shown) return;
    m_shown = m_guiManager->Show<SimpleDialog>(DisplayMode::DialogAddFront);
    if (!m_shown) return;
    m_shown->IsOfSystem = true;
    const auto goOn = [this, dialog = m_shown] { GoOn(dialog); };
    const DialogTexts texts{.title = "error_title", .text = error.Title, .okText = "error_ok_button"};
    if (error.Seconds < 1) {
      m_shown->InitOkDialog(texts);
    } else {
      m_shown->InitOkDialogWithTimer(texts, static_cast<float>(error.Seconds), goOn);
    }
    m_shown->OnCloseCallback += {this, goOn};
    m_shown->OnClosed += {this, goOn};  // also raised if somebody else closes the dialog, as before a new scene
    Report(error);
  }

  // Calls the handlers once for each dialog: when its countdown ends or it closes, whichever comes first.
  void GoOn(Ref<SimpleDialog> dialog) {
    if (m_shown != dialog) return;
    m_shown = nullptr;
    for (const auto& wayOn : std::exchange(m_waysOn, {})) wayOn ? wayOn() : Reconnect();
  }

  static void Reconnect() {
    const auto connection = FindController<IConnectionController>();
    if (connection) connection->TryReconnectToMeta();
  }

  static void Report(const ErrorData& error) {
    if (!StatisticSystem::Inited()) return;
    auto event = StatisticSystem::CreateEvent<ErrorEvent>();
    if (!event) return;
    event->ErrorMessage = error.Title;
    StatisticSystem::SendEvent(*event);
  }

  Ref<IGuiManager> m_guiManager;
  Ref<SimpleDialog> m_shown;
  std::vector<std::function<void()>> m_waysOn;  // handlers of all errors since the dialog opened
};

}  // namespace

void IErrorListenerInitializer(IIoC& services) {
  services.Register<IErrorListener, ErrorListener, IGuiManager>();
  DisconnectionDialogPresenterInit(services);
}

}  // namespace game
