// What can be told from the built documents alone, without the game's classes.
#pragma once
#include "content/make/Catalogue.h"

namespace make {

// Every language has all keys, with the same placeholders and as many plural forms as it needs.
void CheckTexts(const Catalogue&, Product&);

// What documents take from the texts is there.
void CheckKeys(const Catalogue&, Product&);

// Sources use only names that somebody reads: lists/words.json. "holds/": what is in it has names of its own; "preset*": so
// has all below it, which others check; "type=Color|Pattern": it is one of these.
void CheckWords(const Catalogue&, Product&);

// Controllers have what the code asks of their kind: lists/animators.json.
void CheckAnimators(const Catalogue&, Product&);

// What looks like the path of a resource is one.
void CheckReferences(const Catalogue&, Product&);

// Layers and tags are the project's; objects for the network have numbers of their own.
void CheckNames(const Catalogue&, Product&);

// Templates carry what belongs together: lists/templates.json.
void CheckTemplates(const Catalogue&, Product&);

}  // namespace make
