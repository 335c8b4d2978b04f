/*
 * Keeps the settings in a map in memory and mirrors them to preferences.json. Reads and changes
 * touch only the map; a change also sets a flag, and a callback in Phase::Send starts a save once
 * the oldest unsaved change is 5 seconds old. The file is written on another thread from a
 * finished copy of the text, with one write at a time. Preferences::Save also waits for that
 * write, so it returns when the attempt is over.
 */
#include "engine/core/Preferences.h"

#include <future>
#include <map>
#include <variant>

#include "engine/assets/Json.h"
#include "engine/core/Engine.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"

namespace engine {

namespace {

constexpr double LongestUnsaved = 5;  // seconds

class Store : public Tracked {
 public:
  using Entry = std::variant<int, float, std::string>;

  Store() {
    Read();
    Engine::Current().At(Phase::Send) += {this, &Store::SaveInTime};
  }

  const Entry* Find(std::string_view key) const {
    const auto found = m_entries.find(key);
    return found == m_entries.end() ? nullptr : &found->second;
  }

  void Set(std::string_view key, Entry value) {
    // An equal value of the same kind changes nothing, so setting it again and again causes no
    // writes.
    if (const Entry* old = Find(key); old && *old == value) return;
    m_entries.insert_or_assign(std::string(key), std::move(value));
    Changed();
  }

  void Delete(std::string_view key) {
    const auto found = m_entries.find(key);
    if (found == m_entries.end()) return;
    m_entries.erase(found);
    Changed();
  }

  void DeleteAll() {
    m_entries.clear();
    Changed();
  }

  void Save() {
    if (!m_isChanged) return;
    Json document = Json::object();
    for (const auto& [key, entry] : m_entries) {
      std::visit([&, &name = key](const auto& value) { document[name] = value; }, entry);
    }
    // The former write must end before the next begins on the same file. This has to come before
    // the flag is cleared: if that write failed, Finish sets the flag, but the text below holds
    // all entries anyway.
    Finish();
    m_isChanged = false;
    // Another thread writes the file: a disk can take longer than a frame. The future's destructor waits for it.
    m_writing = std::async(std::launch::async,
                           [path = Path(), text = document.dump(2, ' ', false, Json::error_handler_t::replace)] {
                             return WriteFile(path, text);
                           });
  }

  void Finish() {  // waits until the file is written
    // get() leaves the future invalid, so each write is reported once. After a failure the entries
    // count as changed again, and SaveInTime tries anew later.
    if (!m_writing.valid() || m_writing.get()) return;
    Log::Error("The settings can't be saved to " + Path().string());
    Changed();
  }

 private:
  static std::filesystem::path Path() { return Folders::Data() / "preferences.json"; }

  void Read() {
    const std::optional<std::string> text = ReadFile(Path());
    // No file is no error: the store starts empty.
    if (!text) return;
    const std::optional<Json> document = ParseJson(*text);
    if (!document || !document->is_object()) return Log::Error(Path().string() + " is damaged: starting with none");
    for (const auto& [key, value] : document->items()) {
      // Fills the map directly instead of through Set, so that loading doesn't count as a change.
      // Values of other kinds, such as lists, are passed over.
      if (value.is_number_integer()) m_entries[key] = value.get<int>();
      if (value.is_number_float()) m_entries[key] = value.get<float>();
      if (value.is_string()) m_entries[key] = value.get<std::string>();
    }
  }

  void Changed() {
    // Keeps the time of the first unsaved change. If each change restarted it, a setting that
    // changes every frame would never be saved in time.
    if (!m_isChanged) m_unsavedSince = Clock::RealNow();
    m_isChanged = true;
  }

  void SaveInTime() {
    if (m_isChanged && Clock::RealNow() - m_unsavedSince >= LongestUnsaved) Save();
  }

  // std::less<> lets Find and Delete look up a string_view without building a string.
  std::map<std::string, Entry, std::less<>> m_entries;
  double m_unsavedSince = 0;
  bool m_isChanged = false;
  std::future<bool> m_writing;
};

Global<Store> store;

// T must be exactly one of the kinds in Entry. Nothing is converted: after Set("volume", 1),
// GetFloat("volume", 0.5f) gives 0.5.
template <class T> T Get(std::string_view key, T otherwise) {
  const Store::Entry* entry = store->Find(key);
  const T* value = entry ? std::get_if<T>(entry) : nullptr;
  return value ? *value : otherwise;
}

}  // namespace

bool Preferences::Has(std::string_view key) { return store->Find(key); }
void Preferences::Delete(std::string_view key) { store->Delete(key); }
void Preferences::DeleteAll() { store->DeleteAll(); }
void Preferences::Save() {
  if (!store.Exists()) return;
  // Save only starts the write; Finish waits for it, and for one started earlier by SaveInTime.
  store->Save();
  store->Finish();
}
int Preferences::GetInt(std::string_view key, int otherwise) { return Get(key, otherwise); }
float Preferences::GetFloat(std::string_view key, float otherwise) { return Get(key, otherwise); }
std::string Preferences::GetText(std::string_view key, std::string_view otherwise) {
  return Get(key, std::string(otherwise));
}
void Preferences::Set(std::string_view key, int value) { store->Set(key, value); }
void Preferences::Set(std::string_view key, float value) { store->Set(key, value); }
void Preferences::Set(std::string_view key, std::string_view value) { store->Set(key, std::string(value)); }

}  // namespace engine
