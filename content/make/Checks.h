// What can be told from the built documents alone, without the game's classes.
#pragma once
#include "content/make/Catalogue.h"

namespace make {

// Every language has all keys, with the same placeholders and as many plural forms as it needs.
void CheckTexts(const Catalogue&, Product&);

// Every text that a document asks for is there.
void CheckKeys(const Catalogue&, Product&);

// Sources use only names that somebody reads: lists/words.json. There "holds/" means that anybody may choose the names
// right below it, "preset*" that others check all below it, and "type=Color|Pattern" that its value is one of these.
void CheckWords(const Catalogue&, Product&);

// Animator controllers have the parameters and states that code asks for: lists/animators.json.
void CheckAnimators(const Catalogue&, Product&);

// What looks like the path of a resource is one.
void CheckReferences(const Catalogue&, Product&);

// Documents use only layers and tags of the project, and no two objects for the network have the same number.
void CheckNames(const Catalogue&, Product&);

// Templates carry what belongs together: lists/templates.json.
void CheckTemplates(const Catalogue&, Product&);

}  // namespace make
