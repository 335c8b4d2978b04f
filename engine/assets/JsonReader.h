#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/Json.h"

namespace engine {

// A reference or listener that was read and can be set once everything that it may mean is there.
struct Link {
  void* target;  // the Ref or Event
  const TypeInfo* type;
  std::string path;
  Value argument;     // of a listener
  std::string place;  // for error lines: "Barrel.Weapon._muzzle"
};

// Fills values of any described type from JSON.
class JsonReader {
 public:
  enum class Mode {
    Check,     // changes nothing; the first fault ends it
    Write,     // what was checked
    Document,  // members in any spelling; a fault gives an error line and keeps the member's default
  };
  explicit JsonReader(Mode mode, std::string place = "") : m_mode(mode), m_place(std::move(place)) {}

  bool Read(const Json& from, void* into, const TypeInfo& type);
  bool ReadMember(const Json& from, void* record, const TypeInfo::Member& member);
  const std::string& Fault() const { return m_fault; }

  std::vector<Link> links;

 private:
  class Inside;
  bool ReadFields(const Json& from, void* into, const TypeInfo& type);
  bool ReadPlainList(const Json& from, void* into, const TypeInfo& type);
  bool ReadList(const Json& from, void* into, const TypeInfo& type);
  bool ReadMap(const Json& from, void* into, const TypeInfo& type);
  bool ReadOptional(const Json& from, void* into, const TypeInfo& type);
  bool ReadLayers(const Json& from, void* into);
  bool ReadListeners(const Json& from, void* into, const TypeInfo& type);
  bool ReadSimple(const Json& from, void* into, const TypeInfo& type);
  bool AddLink(const Json& path, void* into, const TypeInfo& type, Value argument);
  bool Fail(std::string what);
  bool FailSimple(const Json& from, const TypeInfo& type);
  bool GoesOn(bool wasGood) const { return wasGood || m_mode != Mode::Check; }

  Mode m_mode;
  std::string m_place, m_fault;
};

}  // namespace engine
