#include "game/presentation/CameraInfoModel.h"

#include "engine/animation/Animator.h"
#include "engine/render/Camera.h"

namespace game {

static const Registered<CameraInfoModel> registered;

}  // namespace game
