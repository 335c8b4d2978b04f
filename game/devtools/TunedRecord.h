#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "engine/assets/Record.h"
#include "game/foundation/Game.h"

namespace game {

// A record whose fields are read and written by name, as one types them: 0.5, true, Direct, #FF8000FF.
class TunedRecord {
 public:
  TunedRecord() = default;  // there is nothing to tune
  template <class T>
  requires(!std::is_base_of_v<Tracked, T>) explicit TunedRecord(T& record) : m_record(&record), m_type(&TypeOf<T>()) {}
  explicit TunedRecord(Tracked& registered)
      : m_object(&registered), m_record(dynamic_cast<void*>(&registered)), m_type(FindType(registered)) {}

  explicit operator bool() const { return m_record != nullptr; }
  // `field` may reach into a record: "CameraStyle.Type".
  std::string Get(std::string_view field) const;
  std::string ToJson(std::string_view field) const;         // with its name: "damage": 100
  bool Set(std::string_view field, std::string_view text);  // false: no such field, or no value for it
  TypeInfo::Kind KindOf(std::string_view field) const;

 private:
  struct Place {
    void* value;
    const TypeInfo* type;
  };
  Place Find(std::string_view field) const;  // throws if there is no such field
  std::optional<Place> TryFind(std::string_view field) const;

  Tracked* m_object = nullptr;  // hears of each change; null: nobody does
  void* m_record = nullptr;
  const TypeInfo* m_type = nullptr;
};

}  // namespace game
