#pragma once
#include "game/foundation/TheGame.h"
#include "game/services/ISocialManager.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace game {

// The button that signs in to the social network, or out of it. Hidden on platforms without a social network.
class SocialSignIn : public Tracked {
 public:
  SocialSignIn(Ref<Image> buttonImage, Ref<Text> buttonText);
  void LogInOrOut();

 private:
  void Refresh(SocialPlatform);

  const Ref<Image> m_image;
  const Ref<Text> m_text;
  LazyInjection<ISocialManager> m_socialManager;
};

}  // namespace game
