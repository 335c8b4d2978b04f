/*
 * Copies branches of objects and registered assets by their type descriptions, and adds components
 * or calls methods by registered name. SceneObject::Copy lets BranchCopier build the whole tree
 * and note each original with its copy, then fill in the fields, and only then places the copy and
 * lets it enter. CopyRegisteredAsset uses the same Copier for a single object. Types that aren't
 * registered can't be made: a branch goes without such a component, while copying such an asset
 * throws.
 */
#include <unordered_map>

#include "engine/assets/Asset.h"
#include "engine/assets/Record.h"
#include "engine/core/Branch.h"
#include "engine/core/Log.h"

namespace engine {

using Kind = TypeInfo::Kind;

namespace {

// Copies objects of described types. References from one copied object to another lead to the copies.
class Copier {
 public:
  // Call it for all objects before the first CopyFields, since fields may refer to any of them.
  void Add(const Tracked& original, Tracked& copy) { m_copies.emplace(&original, &copy); }
  // Copies registered fields and the listeners that documents bound, not those that code added.
  void CopyFields(const Tracked& original, Tracked& copy, const TypeInfo& type) const {
    // The cast to void* gives the start of the complete object, from which the member offsets
    // count; a Tracked base may lie elsewhere in it.
    CopyValue(dynamic_cast<void*>(&copy), dynamic_cast<const void*>(&original), type);
  }

 private:
  // Takes the first way that fits: events by their listeners, then a copy of the whole value, then
  // member by member, then item by item. A value that fits none is left as the new object has it.
  void CopyValue(void* to, const void* from, const TypeInfo& type) const {
    if (type.kind == Kind::Event) {
      CopyListeners(to, from, type);
    } else if (type.copy) {
      type.copy(to, from);
      // After a whole copy the references still lead to the originals, so they are corrected in
      // place.
      if (type.mayHoldReferences) Redirect(to, type);
    } else if (type.kind == Kind::Record) {
      for (const TypeInfo::Member& member : type.members) {
        CopyValue(static_cast<char*>(to) + member.offset, static_cast<const char*>(from) + member.offset, *member.type);
      }
    } else if (type.items) {
      CopyItems(to, from, type);
    }
  }

  void CopyItems(void* to, const void* from, const TypeInfo& type) const {
    const TypeInfo::Items items = type.items(const_cast<void*>(from));
    // Resizing comes first, as it yields the address of the copy's items. They lie side by side:
    // three items of 12 bytes are at offsets 0, 12 and 24.
    char* copy = static_cast<char*>(type.resize(to, items.count));
    for (std::size_t offset = 0; offset < items.count * type.item->size; offset += type.item->size) {
      CopyValue(copy + offset, static_cast<const char*>(items.first) + offset, *type.item);
    }
  }

  void CopyListeners(void* to, const void* from, const TypeInfo& type) const {
    for (BoundMethod& listener : type.listeners(from)) {
      // A receiver inside the copied branch is replaced by its copy; one outside goes on being
      // called by the copy too.
      listener.receiver = CopyOf(listener.receiver.Get());
      type.listen(to, listener);
    }
  }

  // Works on a value that is already in the copy, and descends through records, maps and lists
  // until it meets references. In maps just the items are redirected, not the keys.
  void Redirect(void* value, const TypeInfo& type) const {
    if (type.kind == Kind::Reference) {
      Tracked* object = type.get(value);
      Tracked* copy = CopyOf(object);
      if (copy != object) type.set(value, copy);
    } else if (type.kind == Kind::Record) {
      for (const TypeInfo::Member& member : type.members) {
        if (member.type->mayHoldReferences) Redirect(static_cast<char*>(value) + member.offset, *member.type);
      }
    } else if (type.kind == Kind::Map) {
      for (const auto& [key, item] : type.entries(value)) Redirect(item, *type.item);
    } else if (type.items) {
      const TypeInfo::Items items = type.items(value);
      for (std::size_t i = 0; i < items.count; ++i) {
        Redirect(static_cast<char*>(items.first) + i * type.item->size, *type.item);
      }
    }
  }

  // Null and objects without a noted copy come back unchanged, so references to shared assets or
  // to objects outside the branch stay as they are.
  Tracked* CopyOf(Tracked* object) const {
    const auto copy = object ? m_copies.find(object) : m_copies.end();
    return copy == m_copies.end() ? object : copy->second;
  }

  std::unordered_map<const Tracked*, Tracked*> m_copies;
};

// Copies all objects and components first, then what is in them: references may point forwards.
class BranchCopier {
 public:
  SceneObject& Copy(const SceneObject& original) {
    SceneObject& top = CopyObject(original, nullptr);
    for (const Pair& pair : m_components) m_copier.CopyFields(*pair.original, *pair.copy, *pair.type);
    return top;
  }

 private:
  struct Pair {
    const Component* original;
    Component* copy;
    const TypeInfo* type;
  };

  // Goes down the tree, components before children, in the original's order. The top has no parent
  // yet, so its local placement is taken over as it stands until SceneObject::Copy changes it.
  SceneObject& CopyObject(const SceneObject& original, SceneObject* parent) {
    SceneObject& copy = Branch::Make(original.name, parent);
    copy.tag = original.tag;
    copy.layer = original.layer;
    copy.SetActive(original.IsSetActive());
    copy.SetLocalPosition(original.LocalPosition());
    copy.SetLocalRotation(original.LocalRotation());
    copy.SetLocalScale(original.LocalScale());
    m_copier.Add(original, copy);
    for (const Component* component : original.Components()) CopyComponent(*component, copy);
    for (const SceneObject* child : original.Children()) CopyObject(*child, &copy);
    return copy;
  }

  void CopyComponent(const Component& original, SceneObject& object) {
    const TypeInfo* type = FindType(original);
    // Without a noted copy, references to the skipped component from elsewhere in the branch keep
    // leading to the original.
    if (!type || !type->make) {
      return Log::Error("A copy of " + object.name + " goes without " + NameOf(original) + ", which isn't registered");
    }
    auto* copy = static_cast<Component*>(type->make());
    Branch::Attach(object, *copy, *type->component);
    m_copier.Add(original, *copy);
    m_components.push_back({&original, copy, type});
  }

  Copier m_copier;
  std::vector<Pair> m_components;
};

}  // namespace

SceneObject& SceneObject::Copy(const SceneObject& original, const Placement& at) {
  SceneObject& copy = BranchCopier().Copy(original);
  const SceneObject* parent = at.parent.Get();
  // The given place is in world space, but the copy has no parent yet, so it is converted by hand
  // for the parent to come. If parent and wanted rotation are both 90 degrees about the same axis,
  // the local rotation is none. What isn't given stays as in the original.
  if (at.position) copy.SetLocalPosition(parent ? parent->ToLocal(*at.position) : *at.position);
  if (at.rotation) copy.SetLocalRotation(parent ? glm::inverse(parent->Rotation()) * *at.rotation : *at.rotation);
  // Runs with all fields copied and the place set, but before the copy enters, so the caller can
  // still change what it starts with.
  if (at.prepare) at.prepare(copy);
  Branch::Enter(copy, at.parent);
  return copy;
}

// Gives null if the name is unknown, isn't a component's, or belongs to a type that can't be made.
Ref<Component> SceneObject::Add(std::string_view registeredType) {
  const TypeInfo* type = FindType(registeredType);
  if (!type || !type->component || !type->make) return nullptr;
  auto* component = static_cast<Component*>(type->make());
  Branch::Attach(*this, *component, *type->component);
  return component;
}

int SceneObject::Call(std::string_view method, const Value& argument) {
  int count = 0;
  for (const Ref<Component>& component : FindAll<Component>()) {
    // A method called earlier in this loop may have destroyed a later component, so each reference
    // is tested again.
    const TypeInfo* type = component ? FindType(*component) : nullptr;
    const TypeInfo::Member* member = type ? type->FindAnySpelling(method) : nullptr;
    if (!member || member->type->kind != Kind::Method) continue;
    member->method(dynamic_cast<void*>(component.Get()), argument);
    ++count;
  }
  return count;
}

Asset& CopyRegisteredAsset(const Asset& original) {
  const TypeInfo* type = FindType(original);
  if (!type || !type->make) throw std::logic_error(NameOf(original) + " isn't registered, so it can't be copied");
  auto& copy = dynamic_cast<Asset&>(*type->make());
  copy.name = original.name + "(Clone)";
  copy.path = original.path;
  // No pair is noted here, so the copy refers to the same objects as the original, even where the
  // original refers to itself.
  Copier().CopyFields(original, copy, *type);
  copy.OnLoad();
  return copy;
}

// The asset must come from `new`, and mustn't be touched after this call.
void Asset::Destroy() { delete this; }

}  // namespace engine
