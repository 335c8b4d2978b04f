#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "game/data/SerializableContainer.h"
#include "game/meta/PlayerAppearance.h"

namespace game {

// The wardrobe of one body type.
struct PlayerSkinContainer : Asset {
  struct IBodyPart {
    std::string id, icon;
    virtual ~IBodyPart() = default;
    virtual const std::string& MainObject() const = 0;          // path of its model
    virtual std::string AbilityPresetId() const { return {}; }  // the ability that wearing it grants
  };
  struct Helmet : IBodyPart {
    std::string helmetObjectPath, abilityPresetId;
    bool isSubstituteHead = false;  // the head below the helmet isn't drawn
    const std::string& MainObject() const override { return helmetObjectPath; }
    std::string AbilityPresetId() const override { return abilityPresetId; }

    static void Fields(auto&& field) {
      using T = Helmet;
      field(Names<&T::id, &T::icon, &T::helmetObjectPath, &T::abilityPresetId, &T::isSubstituteHead>);
    }
  };
  struct Head : IBodyPart {
    std::string headObjectPath;
    Color bodyColorProvider;  // colour of the skin, on the body as well
    int avatar = 0;           // number of the picture that shows this face
    const std::string& MainObject() const override { return headObjectPath; }

    static void Fields(auto&& field) {
      using T = Head;
      field(Names<&T::id, &T::icon, &T::headObjectPath, &T::bodyColorProvider, &T::avatar>);
    }
  };
  struct Body : IBodyPart {
    std::string bodyPath, firstPersonBodyPath, abilityPresetId;
    const std::string& MainObject() const override { return bodyPath; }
    std::string AbilityPresetId() const override { return abilityPresetId; }

    static void Fields(auto&& field) {
      using T = Body;
      field(Names<&T::id, &T::icon, &T::bodyPath, &T::firstPersonBodyPath, &T::abilityPresetId>);
    }
  };

  PlayerAppearance defaultSkin;
  game::BodyType bodyType = game::BodyType::Unknown;
  std::string skeletonPath;
  std::vector<Helmet> helmetCollection;
  std::vector<Head> headCollection;
  std::vector<Body> bodyCollection;

  std::vector<const IBodyPart*> GetCollectionByBodyPart(BodyPart) const;
  std::vector<std::string> GetBodyPartNames(BodyPart) const;                     // names of their models, or "None"
  const IBodyPart* GetElementInCollection(BodyPart, std::string_view id) const;  // unknown id: the first, logged

  static void Fields(auto&& field) {
    using T = PlayerSkinContainer;
    field(Names<&T::defaultSkin, &T::bodyType, &T::skeletonPath, &T::helmetCollection, &T::headCollection,
                &T::bodyCollection>);
  }
};

}  // namespace game
