#include "game/presentation/skin/PlayerSkinController.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/core/Random.h"
#include "engine/physics/Body.h"
#include "engine/render/Renderer.h"
#include "game/data/abilities/IAbilitiesData.h"
#include "game/foundation/BaseGameObject.h"
#include "game/foundation/IResourceManager.h"
#include "game/foundation/log/CinderLog.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/presentation/renderers/RendererManager.h"
#include "game/presentation/skin/ISkinsSceneController.h"
#include "game/presentation/skin/Skeleton.h"
#include "game/presentation/skin/SkinnedMeshUtils.h"

namespace game {
namespace {

// Lets a helmet's swinging bone come to rest, and then stops it.
class SettlingBone : public BaseGameObject {
 public:
  void OnEnable() override {
    constexpr float SettleSeconds = 3;
    Call(SettleSeconds, [this] {
      const Ref<Body> body = Object().Find<Body>();
      if (!body) return;
      body->kinematic = true;
      body->useGravity = false;
    });
  }
};

}  // namespace

PlayerSkinController::PlayerSkinController(ISkinsSceneController& skins, game::BodyType type, SkinRoots roots,
                                           Ref<ISkinAnimation> host)
    : m_skins(skins), m_roots(std::move(roots)), m_host(host), m_container(skins.GetSkinContainer(type)) {
  if (m_container) m_configuration = m_container->defaultSkin;
  if (!m_host || !m_host->LODGroup()) return;
  for (Lod& level : m_host->LODGroup()->levels) level.renderers.assign(Parts.size(), nullptr);
}

void PlayerSkinController::LoadConfiguration() { m_configuration = m_gameModel->Player().SkinConfiguration(); }

// A part that changes grants its own ability again, and no longer the one from SetBodyPartAbility.
void PlayerSkinController::Load(const PlayerAppearance& appearance) {
  for (BodyPart part : Parts) {
    if (appearance.Part(part) != m_configuration.Part(part)) Of(part).ability.reset();
  }
  m_configuration = appearance;
}

void PlayerSkinController::SetBodyPart(BodyPart part, std::string id) {
  Load(m_configuration.WithPart(part, std::move(id)));
  UpdateTPVSkins();
}

void PlayerSkinController::SetBodyType(game::BodyType type) {
  m_container = m_skins->GetSkinContainer(type);
  m_configuration = m_gameModel->Player().SkinConfiguration(type);
  for (BodyPart part : Parts) {
    Remove(part);
    Of(part).id.reset();
  }
  UpdateTPVSkins();
}

void PlayerSkinController::SetRandomized() {
  if (!m_container) return;
  PlayerAppearance appearance = m_configuration;
  for (BodyPart part : Parts) {
    const auto choice = m_container->GetCollectionByBodyPart(part);
    if (choice.empty()) continue;
    const int chosen = Random::Shared().Below(static_cast<int>(choice.size()));
    appearance = appearance.WithPart(part, choice[static_cast<std::size_t>(chosen)]->id);
  }
  Load(appearance);
  UpdateTPVSkins();
}

void PlayerSkinController::UpdateTPVSkins() {
  if (!m_roots.tpvRoot) return CinderLog::LogError("Unable to update TPV skins, root is no assigned");
  const Ref<PlayerSkinContainer> before = m_container;
  m_container = m_skins->GetSkinContainer(m_configuration.Type);
  if (!m_container) return CinderLog::LogError("Unable to get container with type {0}", m_configuration.Type);

  const bool substitutesHead = SubstitutesHead();
  const bool isIncomplete = std::ranges::any_of(m_worn, [](const Worn& worn) { return !worn.id; });
  if (substitutesHead || isIncomplete || m_container != before) MergeSkeleton();
  for (BodyPart part : Parts) UpdatePart(part, substitutesHead);
  UseAnimator();
}

bool PlayerSkinController::SubstitutesHead() const {
  const auto& helmets = m_container->helmetCollection;
  const auto worn = std::ranges::find(helmets, m_configuration.HelmetId, &PlayerSkinContainer::Helmet::id);
  return worn != helmets.end() && worn->isSubstituteHead && !worn->helmetObjectPath.empty();
}

void PlayerSkinController::MergeSkeleton() {
  if (m_container->skeletonPath.empty() || !m_host || !m_host->Skeleton()) return;
  const Ref<SceneObject> model = m_resourceManager->GetResource<SceneObject>(m_container->skeletonPath);
  if (!model) return;
  m_host->Skeleton()->TryMergeWith(model->Find<Skeleton>());
  // Binds all parts to the new bones: parts that aren't built anew still hang on those of the last merge.
  ForAllThirdPersonRenderersDo([this](Renderer& renderer) {
    SkinnedMeshUtils::BindBones(dynamic_cast<SkinnedMeshRenderer&>(renderer), *m_roots.tpvRoot);
  });
  if (const Ref<Animator> animator = m_host->PlayerAnimator()) animator->Rebind();
}

void PlayerSkinController::UpdatePart(BodyPart part, bool substitutesHead) {
  Worn& worn = Of(part);
  if (part == BodyPart::Head && substitutesHead) {
    Remove(part);
    worn.id.reset();
    return;
  }
  const bool isPainted = part == BodyPart::Body || (part == BodyPart::Helmet && substitutesHead);
  const std::string& id = m_configuration.Part(part);
  if (worn.id == id) {
    if (!isPainted) return;
    for (const Ref<Renderer>& piece : worn.pieces) {
      if (piece) Paint(*piece);
    }
    return;
  }
  worn.id = id;
  const PlayerSkinContainer::IBodyPart* entry = m_container->GetElementInCollection(part, id);
  if (!entry || entry->MainObject().empty()) return Remove(part);
  const Ref<SceneObject> model = m_resourceManager->GetResource<SceneObject>(entry->MainObject());
  if (!model) return;
  Remove(part);
  Build(part, *model, isPainted);
}

void PlayerSkinController::Build(BodyPart part, const SceneObject& model, bool isPainted) {
  const auto place = [&](SkinnedMeshRenderer& renderer) { Place(part, renderer, isPainted); };
  const std::vector<Ref<SceneObject>> bones = SkinnedMeshUtils::SetSkinnedMesh(
      model, m_roots.tpvRoot, m_roots.headBone, m_roots.removeAdditionalComponents, place);
  for (const Ref<SceneObject>& bone : bones) {
    if (m_roots.removeAdditionalComponents && bone->Find<Body>()) bone->Add<SettlingBone>();
    m_extraBones.push_back(bone);
  }
}

// Puts the renderer on the first level of detail that still lacks this part.
void PlayerSkinController::Place(BodyPart part, SkinnedMeshRenderer& renderer, bool isPainted) {
  std::vector<Ref<Renderer>>& pieces = Of(part).pieces;
  const Ref<LodGroup> group = m_host ? m_host->LODGroup() : nullptr;
  if (group && pieces.size() >= group->levels.size()) {
    CinderLog::LogError("{0} has more meshes than the character has levels of detail", renderer.Object().name);
    return renderer.Object().Destroy();
  }
  if (group) group->levels[pieces.size()].renderers[static_cast<std::size_t>(part)] = renderer;
  pieces.push_back(renderer);
  if (isPainted) Paint(renderer);
}

void PlayerSkinController::Remove(BodyPart part) {
  if (part == BodyPart::Helmet) {
    for (const Ref<SceneObject>& bone : m_extraBones) {
      if (bone) bone->DestroyNow();
    }
    m_extraBones.clear();
  }
  for (const Ref<Renderer>& piece : Of(part).pieces) {
    if (piece) piece->Object().Destroy();
  }
  Of(part).pieces.clear();
  if (!m_host || !m_host->LODGroup()) return;
  for (Lod& level : m_host->LODGroup()->levels) level.renderers[static_cast<std::size_t>(part)] = nullptr;
}

// Gives the renderer the skin colour of the head.
void PlayerSkinController::Paint(Renderer& renderer) const {
  const auto& heads = m_container->headCollection;
  const auto head = std::ranges::find(heads, m_configuration.HeadId, &PlayerSkinContainer::Head::id);
  if (head == heads.end()) return;
  for (const Ref<Material>& material : renderer.Materials()) {
    material->SetKeyword(ShaderKeywords::PAINT, true);
    material->Set("_PaintColor1", head->bodyColorProvider);
  }
}

void PlayerSkinController::UseAnimator() {
  const Ref<AnimatorController> controller = GetSkinAnimByName(m_container->bodyType);
  if (!controller || !m_host->PlayerAnimator()) return;
  m_host->PlayerAnimator()->SetController(controller);
  m_host->PlayerAnimator()->Rebind();
}

Ref<AnimatorController> PlayerSkinController::GetSkinAnimByName(game::BodyType type) const {
  if (!m_host) return nullptr;
  const std::vector<SkinAnimInfo>& all = m_host->AnimInfo();
  const auto found = std::ranges::find(all, type, &SkinAnimInfo::bodyType);
  return found == all.end() ? nullptr : found->animatorController;
}

void PlayerSkinController::UpdateFPVSkin() {
  if (!m_roots.fpvRoot) return CinderLog::LogError("Unable to update FPV skins, root is no assigned");
  const auto& bodies = m_container->bodyCollection;
  const auto body = std::ranges::find(bodies, m_configuration.BodyId, &PlayerSkinContainer::Body::id);
  if (body == bodies.end()) return CinderLog::LogError("Unable to get dat for {0}", BodyPart::Body);
  const Ref<SceneObject> model = m_resourceManager->GetResource<SceneObject>(body->firstPersonBodyPath);
  if (!model) return;
  SkinnedMeshUtils::RemoveCurrentSkinObjects(m_roots.fpvRoot);
  m_arms.clear();
  SkinnedMeshUtils::SetSkinnedMesh(*model, m_roots.fpvRoot, nullptr, false, [this](SkinnedMeshRenderer& renderer) {
    m_arms.push_back(renderer);
    Paint(renderer);
  });
}

bool PlayerSkinController::IsBodyPartAbilityContainer(BodyPart part) const {
  const auto* entry = m_container ? m_container->GetElementInCollection(part, m_configuration.Part(part)) : nullptr;
  return entry && part != BodyPart::Head;
}

void PlayerSkinController::SetBodyPartAbility(BodyPart part, std::string presetId) {
  Of(part).ability = std::move(presetId);
}

Ref<ArmorAbility> PlayerSkinController::GetBodyPartAbility(BodyPart part) const {
  std::string preset = Of(part).ability.value_or("");
  if (!Of(part).ability && m_container) {
    const auto* entry = m_container->GetElementInCollection(part, m_configuration.Part(part));
    if (entry) preset = entry->AbilityPresetId();
  }
  return preset.empty() ? nullptr : m_abilitiesData->GetArmorAbilityByPresetId(preset);
}

std::vector<Ref<ArmorAbility>> PlayerSkinController::GetAllAbilities() const {
  std::vector<Ref<ArmorAbility>> all;
  for (BodyPart part : Parts) {
    if (const Ref<ArmorAbility> ability = GetBodyPartAbility(part)) all.push_back(ability);
  }
  return all;
}

void PlayerSkinController::ForAllThirdPersonRenderersDo(const std::function<void(Renderer&)>& action) const {
  for (const Worn& worn : m_worn) {
    for (const Ref<Renderer>& piece : worn.pieces) {
      if (piece) action(*piece);
    }
  }
}

std::vector<Ref<Renderer>> PlayerSkinController::GetThirdPersonRenderers(BodyPart part) const {
  std::vector<Ref<Renderer>> renderers;
  for (const Ref<Renderer>& piece : Of(part).pieces) {
    if (piece) renderers.push_back(piece);
  }
  return renderers;
}

std::array<Ref<Renderer>, 3> PlayerSkinController::CurrentThirdPersonRenderers() const {
  std::array<Ref<Renderer>, 3> seen;
  for (BodyPart part : Parts) {
    for (const Ref<Renderer>& renderer : GetThirdPersonRenderers(part)) {
      if (!seen[static_cast<std::size_t>(part)] && renderer->IsVisible())
        seen[static_cast<std::size_t>(part)] = renderer;
    }
  }
  return seen;
}

void PlayerSkinController::EnableThirdPersonRenderers(bool on) {
  ForAllThirdPersonRenderersDo([on](Renderer& renderer) { renderer.Enable(on); });
}

void PlayerSkinController::ChangeRenderersProps(int layer, const LightProbe* light) {
  ForAllThirdPersonRenderersDo([&](Renderer& renderer) {
    if (layer >= 0) renderer.Object().layer = layer;
    if (!light) return;
    renderer.probes = Renderer::Probes::Custom;
    renderer.customProbe = *light;
  });
}

void PlayerSkinController::SetMaterial(Ref<Material> material, bool fpv) {
  if (!material) return ResetMaterial();
  if (!fpv) return ForAllThirdPersonRenderersDo([&](Renderer& renderer) { renderer.Cover(material); });
  for (const Ref<Renderer>& renderer : m_arms) {
    if (renderer) renderer->Cover(material);
  }
}

void PlayerSkinController::ResetMaterial() {
  ForAllThirdPersonRenderersDo([](Renderer& renderer) { renderer.Cover(nullptr); });
  for (const Ref<Renderer>& renderer : m_arms) {
    if (renderer) renderer->Cover(nullptr);
  }
}

}  // namespace game
