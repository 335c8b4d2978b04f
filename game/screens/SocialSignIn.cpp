#include "game/screens/SocialSignIn.h"

#include <algorithm>

#include "engine/ui/Graphic.h"
#include "engine/ui/Text.h"
#include "game/data/texts/Locale.h"

namespace game {

SocialSignIn::SocialSignIn(Ref<Image> buttonImage, Ref<Text> buttonText) : m_image(buttonImage), m_text(buttonText) {
  m_socialManager->LoggedIn += {this, &SocialSignIn::Refresh};
  m_socialManager->LoggedOut += {this, &SocialSignIn::Refresh};
  const bool isThere = std::ranges::count(m_socialManager->Platforms(), SocialPlatform::Facebook) > 0;
  m_image->Object().Parent()->SetActive(isThere);
  Refresh(SocialPlatform::Facebook);
}

void SocialSignIn::LogInOrOut() {
  if (m_socialManager->IsLoggedIn(SocialPlatform::Facebook)) {
    m_socialManager->Logout(SocialPlatform::Facebook);
  } else {
    m_socialManager->Login(SocialPlatform::Facebook);
  }
}

void SocialSignIn::Refresh(SocialPlatform platform) {
  if (platform != SocialPlatform::Facebook) return;
  const bool isLoggedIn = m_socialManager->IsLoggedIn(platform);
  m_image->color = isLoggedIn ? Color{0.5f, 0.5f, 0.5f, 1} : Color();
  m_text->text = Locale::TryGet(isLoggedIn ? "sign_out" : "sign_in");
}

}  // namespace game
