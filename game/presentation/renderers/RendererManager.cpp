#include "game/presentation/renderers/RendererManager.h"

#include "engine/render/Material.h"
#include "engine/render/ParticleSystem.h"
#include "game/presentation/renderers/RenderersCollection.h"

namespace game {
namespace {

auto Write(const ShaderName& name, const ShaderValue& value, const RendererManager::Filter& filter = {}) {
  return [&](Material& material) {
    if (material.Has(name) && (!filter || filter(material))) material.Set(name, value);
  };
}

}  // namespace

Renderer& RendererManager::Renderer() const { return *Object().Find<engine::Renderer>(); }

bool RendererManager::IgnoreSkinning() const { return m_ignoreSkinning || Object().Find<ParticleSystem>(); }

template <class Change> void RendererManager::ForEach(const Change& change) const {
  for (const Ref<Material>& material : Renderer().Materials()) {
    if (material) change(*material);
  }
  if (const Ref<Material> cover = Renderer().ItsCover()) change(*cover);
}

void RendererManager::EnableKeyword(std::string_view keyword) {
  ForEach([&](Material& material) { material.SetKeyword(keyword, true); });
}

void RendererManager::DisableKeyword(std::string_view keyword) {
  ForEach([&](Material& material) { material.SetKeyword(keyword, false); });
}

void RendererManager::EnableStartKeywords() {
  for (const std::string& keyword : m_startKeywords) EnableKeyword(keyword);
}

void RendererManager::SetShaderPassEnabled(std::string_view pass, bool on) {
  ForEach([&](Material& material) { material.SetPass(pass, on); });
}

void RendererManager::SetFloat(const ShaderName& name, float value) { ForEach(Write(name, value)); }

void RendererManager::SetColor(const ShaderName& name, Color color, const Filter& filter) {
  ForEach(Write(name, color, filter));
}

void RendererManager::SetVector(const ShaderName& name, Vec4 vector, const Filter& filter) {
  ForEach(Write(name, vector, filter));
}

void RendererManager::SetTexture(const ShaderName& name, Ref<Texture> texture, const Filter& filter) {
  ForEach(Write(name, texture, filter));
}

void RendererManager::SetOverrideMaterials(Materials materials) {
  Renderer().SetMaterials(std::move(materials));
  EnableStartKeywords();
}

void RendererManager::DisableOverrideMaterials() { Renderer().SetMaterials(m_originalMaterials); }

void RendererManager::ChangeMaterial(Ref<Material> material) {
  DestroyCopy();
  m_newMaterial = CopyAsset(*material);
  Renderer().Cover(m_newMaterial);
}

void RendererManager::ResetMaterials() {
  Renderer().Cover(nullptr);
  DestroyCopy();
}

void RendererManager::DestroyCopy() {
  if (m_newMaterial) m_newMaterial->Destroy();
}

void RendererManager::SetVisibleThroughWalls(bool on) {
  ForEach([on](Material& material) { material.SetKeyword("_SHOWTHROUGHWALLS_ON", on); });
}

// A renderer whose first material is marked as held in the hands ("_FirstPerson") keeps that mark when its materials
// change. Hands cast no shadow, since the local player's body casts none either.
void RendererManager::OnCreate() {
  m_originalMaterials = Renderer().Materials();
  EnableStartKeywords();
  if (m_rendererGroup == game::RendererGroup::FirstPersone) Renderer().castsShadows = false;
  const ShaderName isHeld = "_FirstPerson";
  const Ref<Material> own = Renderer().FirstMaterial();
  if (own && own->Get<float>(isHeld) > 0) Renderer().block.Set(isHeld, own->Get<float>(isHeld));
}

void RendererManager::OnEnable() {
  m_collection = Object().FindInParents<RenderersCollection>();
  if (m_collection) m_collection->RegisterRenderer(*this);
}

void RendererManager::OnDisable() {
  if (m_collection) m_collection->RemoveRenderer(*this);
}

void RendererManager::OnDestroy() { DestroyCopy(); }

static const Registered<RendererManager> registered;

}  // namespace game
