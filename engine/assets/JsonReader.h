#pragma once
#include <string>
#include <vector>

#include "engine/assets/Json.h"
#include "engine/assets/documents/DocumentLink.h"

namespace engine {

// Fills values of any described type from JSON.
class JsonReader {
 public:
  enum class Mode {
    Check,     // changes nothing; the first fault ends it
    Write,     // fills a value from JSON that has passed Check
    Document,  // members in any spelling; a fault gives an error line and keeps the member's default
  };
  explicit JsonReader(Mode mode, std::string place = "") : m_mode(mode), m_place(std::move(place)) {}

  bool Read(const Json& from, void* into, const TypeInfo& type);
  bool ReadMember(const Json& from, void* record, const TypeInfo::Member& member);
  const std::string& Fault() const { return m_fault; }

  std::vector<DocumentLink> links;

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
