// The makers, one for each kind of source.
#pragma once
#include "content/make/Catalogue.h"

namespace make {

void MakeShape(const Source&, const Catalogue&, Product&);
void MakeMap(const Source&, const Catalogue&, Product&);
void MakeClip(const Source&, const Catalogue&, Product&);
void MakeHands(const Source&, const Catalogue&, Product&);
void MakeSkeleton(const Source&, const Catalogue&, Product&);
void MakeSound(const Source&, const Catalogue&, Product&);
void MakeTune(const Source&, const Catalogue&, Product&);
void MakeAvatars(const Source&, const Catalogue&, Product&);
void MakeTextures(const Source&, const Catalogue&, Product&);
void MakeTexts(const Source&, const Catalogue&, Product&);

// Engine documents, shaders and fonts go into the built tree as they are.
void CopyDocument(const Source&, const Catalogue&, Product&);

// A sheet that covers the screen (from -1 to 1), the same one in cells, and a sphere.
void MakeMeshes(Product&);

// Moves what was given to Product::Packed into ZIP files, and lists these in manifests.
void MakePackages(const Catalogue&, Product&);

}  // namespace make
