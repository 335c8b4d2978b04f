// What can be told from the built documents alone, without the game's classes.
#pragma once
#include "content/make/Catalogue.h"

namespace make {

// Every language has all keys, with the same placeholders and as many plural forms as it needs.
void CheckTexts(const Catalogue&, Product&);

// Every text that a document asks for is there.
void CheckKeys(const Catalogue&, Product&);

// Sources use only names that somebody reads: those in lists/words.json. It has
//   "holds/"              for a name with freely chosen names right below it
//   "preset*"             for a name whose value is left to other checks
//   "type=Color|Pattern"  for a name with one of these values
void CheckWords(const Catalogue&, Product&);

// Animator controllers have the parameters and states that code asks for: lists/animators.json.
void CheckAnimators(const Catalogue&, Product&);

// Each word that looks like the path of a resource is the path of one.
void CheckReferences(const Catalogue&, Product&);

// Documents use only layers and tags of the project, and no two objects for the network have the same number.
void CheckNames(const Catalogue&, Product&);

// Templates have the components that lists/templates.json asks for.
void CheckTemplates(const Catalogue&, Product&);

}  // namespace make
