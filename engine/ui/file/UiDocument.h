#pragma once
#include <functional>

#include "engine/assets/Json.h"
#include "engine/ui/file/UiTree.h"

namespace engine {

// Turns elements into the document of a template: values become what the fields' types need, names become paths.
class UiDocument {
 public:
  // Check: also finds missing resources, unset references, and components without those that they need beside them.
  enum class Purpose { Load, Check };
  UiDocument(UiTree& tree, Purpose purpose) : m_tree(tree), m_isCheck(purpose == Purpose::Check) {}

  Json Make();

 private:
  using Kind = TypeInfo::Kind;
  using Condition = std::function<bool(const UiElement&)>;
  struct Where {  // the place where a value is written
    const UiElement& element;
    const UiSpot& spot;
  };

  void Fill(UiElement& element);
  void Bind(UiElement& element);
  bool BindIn(Json& fields, const TypeInfo& type, std::string_view field, const UiElement& element);
  void FailAbove(const UiElement& element, const UiSpot& spot, const std::string& missing, const std::string& hint);
  void CheckParts(const UiElement& element);
  Json Write(const UiElement& element);
  Json WriteRect(const UiElement& element);
  void WriteLayout(const UiElement& element, Json& components);

  std::optional<Json> Convert(const std::string& value, const TypeInfo& type, Where where);
  std::optional<Json> ConvertRecord(const std::string& value, const TypeInfo& type, Where where);
  std::optional<Json> ConvertReference(const std::string& value, const TypeInfo& type, Where where);
  std::optional<Json> ConvertListener(const std::string& value, Where where);
  std::optional<Json> Refuse(const std::string& value, const std::string& wanted, Where where);

  std::vector<const TypeInfo*> TypesOn(const UiElement& element) const;
  bool Fits(const UiElement& element, const TypeInfo& reference) const;
  const UiElement* FindElement(std::string_view path, Where where, const Condition& fits);
  std::string PathOf(const UiElement& element) const;
  Json& FieldsOf(const UiElement& element, const TypeInfo& type);

  UiTree& m_tree;
  bool m_isCheck;
  std::map<const UiElement*, std::vector<std::pair<const TypeInfo*, Json>>> m_fields;  // in UiElement::parts' order
};

}  // namespace engine
