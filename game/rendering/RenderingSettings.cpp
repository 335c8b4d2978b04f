#include "game/rendering/CinderGraphicsController.h"
#include "game/rendering/CinderPipelineAsset.h"

namespace game {

static const Registered<CinderPipelineQualitySettings> quality;
static const Registered<CinderPostProcessSettings> postProcess;
static const Registered<ShadowProbesAsset> shadowProbes;

}  // namespace game
