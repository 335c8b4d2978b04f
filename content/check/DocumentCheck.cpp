#include "content/check/DocumentCheck.h"

#include <algorithm>
#include <set>

#include "engine/assets/Asset.h"
#include "engine/assets/Package.h"
#include "engine/assets/Record.h"
#include "engine/assets/documents/SceneDocument.h"
#include "engine/core/Branch.h"
#include "engine/core/Log.h"
#include "engine/ui/UiFile.h"

namespace check {

namespace fs = std::filesystem;
using engine::Component;
using engine::Ref;
using engine::SceneObject;
using engine::TypeInfo;

namespace {

constexpr std::string_view MissingClass[] = {": no component type ", " is no asset type", ": no component or piece '"};
constexpr std::string_view NothingFits = ": nothing fits ", Empty = " is empty";
// Words of complaints that a missing class may have caused: Finish drops these if any class is missing.
constexpr std::string_view IsNotHere = " on this element", IsNotAbove = ": no component above has a ";

// Collects the engine's complaints while documents load.
class Ear {
 public:
  explicit Ear(Findings& findings) : m_findings(findings) {
    engine::Log::Received() += engine::By(this, [this](const engine::LogRecord& record) {
      if (record.type != engine::LogType::Log) Add(record.text);
    });
  }

  void Add(const std::string& line) {
    for (const std::string_view words : MissingClass) {
      const std::size_t at = line.find(words);
      if (at == line.npos) continue;
      const std::size_t start = words.starts_with(' ') ? line.rfind(' ', at - 1) + 1 : at + words.size();
      m_classes.insert(line.substr(start, line.find_first_of(" '#", start) - start));
      return;
    }
    m_findings.faults.push_back(line);
  }

  // Leaves one line for each fault. Drops complaints that a missing class may have caused.
  void Finish() {
    m_findings.classes.assign(m_classes.begin(), m_classes.end());
    std::set<std::string> told;
    std::erase_if(m_findings.faults, [&](const std::string& fault) {
      const std::size_t at = fault.find(NothingFits);
      if (at != fault.npos) told.insert(fault.substr(0, at));
      const bool isOpen = at != fault.npos || fault.ends_with(IsNotHere) || fault.find(IsNotAbove) != fault.npos;
      return isOpen && !m_classes.empty();
    });
    std::erase_if(m_findings.faults, [&](const std::string& fault) {
      return fault.ends_with(Empty) && told.contains(fault.substr(0, fault.size() - Empty.size()));
    });
  }

 private:
  Findings& m_findings;
  std::set<std::string> m_classes;
};

// Walks over the fields of components and assets. Each reference has to be filled, unless the class says that it may
// stay empty.
class FieldCheck {
 public:
  explicit FieldCheck(std::vector<std::string>& faults) : m_faults(faults) {}

  void Template(SceneObject& object, const std::string& path) {
    std::vector<std::string> beside;
    for (Component* component : object.Components()) beside.push_back(engine::NameOf(*component));
    for (Component* component : object.Components()) {
      const TypeInfo* type = engine::FindType(*component);
      if (!type) continue;
      const std::string place = path + ": " + object.name + "." + type->name;
      Record(dynamic_cast<void*>(component), *type, place);
      for (const std::string& needed : type->needs)
        if (std::ranges::find(beside, needed) == beside.end())
          m_faults.push_back(place + " needs " + needed + " beside it");
    }
    for (SceneObject* child : object.Children()) Template(*child, path);
  }

  void Asset(engine::Asset& asset) {
    if (const TypeInfo* type = engine::FindType(asset))
      Record(dynamic_cast<void*>(&asset), *type, asset.path + ": " + type->name);
  }

 private:
  void Record(void* record, const TypeInfo& type, const std::string& place) {
    for (const TypeInfo::Member& member : type.members)
      if (member.type && !member.optional)
        Value(static_cast<char*>(record) + member.offset, *member.type, place + "." + member.name);
  }

  void Value(void* value, const TypeInfo& type, const std::string& place) {
    if (!type.mayHoldReferences && type.kind != TypeInfo::Kind::Reference) return;
    if (type.kind == TypeInfo::Kind::Reference && !type.get(value)) m_faults.push_back(place + std::string(Empty));
    if (type.kind == TypeInfo::Kind::Record) Record(value, type, place);
    if (type.kind == TypeInfo::Kind::List || type.kind == TypeInfo::Kind::Optional) {
      const TypeInfo::Items items = type.items(value);
      for (std::size_t i = 0; i < items.count; i++)
        Value(static_cast<char*>(items.first) + i * type.item->size, *type.item, place + "[" + std::to_string(i) + "]");
    }
    if (type.kind == TypeInfo::Kind::Map)
      for (const auto& [key, item] : type.entries(value)) Value(item, *type.item, place + "." + key);
  }

  std::vector<std::string>& m_faults;
};

void CheckScene(const std::string& name, FieldCheck& fields) {
  const auto document = engine::SceneDocument::Open(name);
  if (!document) return engine::Log::Error("Scenes/" + name + " is no list of objects");
  while (document->BuildNext()) {}
  const std::vector<SceneObject*> roots = document->Take();
  for (SceneObject* root : roots) fields.Template(*root, "Scenes/" + name);
  // After all checks, since roots may refer to each other. Discard is for objects that never entered a scene.
  for (SceneObject* root : roots) engine::Branch::Discard(*root);
}

std::vector<fs::path> FilesBelow(const fs::path& folder, std::string_view extension) {
  std::vector<fs::path> files;
  for (const auto& entry : fs::recursive_directory_iterator(folder))
    if (entry.path().extension() == extension) files.push_back(entry.path());
  std::ranges::sort(files);
  return files;
}

// "Weapons/S1_Rifle/S1_Rifle": where the file is below the folder, without its extension.
std::string ResourcePath(const fs::path& file, const fs::path& folder) {
  return fs::relative(file, folder).replace_extension().generic_string();
}

// Leaves out what stands in a folder Parts: it becomes whole only in the templates that build on it.
void CheckPackage(const fs::path& file, FieldCheck& fields) {
  const auto package = engine::Package::Open(file);
  if (!package) return;
  for (const std::string& name : package->Names()) {
    if (name.find("/Parts/") != std::string::npos) continue;
    if (const Ref<SceneObject> top = package->Load<SceneObject>(name))
      fields.Template(*top, ResourcePath(name, "Assets/Bundles"));
  }
}

}  // namespace

Findings CheckDocuments(const fs::path& content) {
  Findings findings;
  Ear ear(findings);
  FieldCheck fields(findings.faults);
  const fs::path resources = content / "resources";
  for (const Ref<engine::Asset>& asset : engine::Resources::LoadAll<engine::Asset>("")) fields.Asset(*asset);
  for (const fs::path& file : FilesBelow(resources, ".prefab"))
    if (const Ref<SceneObject> top = engine::Resources::Load<SceneObject>(ResourcePath(file, resources)))
      fields.Template(*top, ResourcePath(file, resources));
  for (const fs::path& file : FilesBelow(content, ".zip"))
    if (file.generic_string().find("/high/") != std::string::npos) CheckPackage(file, fields);
  for (const fs::path& scene : FilesBelow(resources / "Scenes", ".scene")) CheckScene(scene.stem(), fields);
  for (const engine::UiProblem& problem : engine::CheckUi()) ear.Add(problem.Text());
  ear.Finish();
  return findings;
}

}  // namespace check
