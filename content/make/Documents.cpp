#include "content/make/Kinds.h"

namespace make {

// "packed/NAME/…" goes into the package of that name, everything else stays where it is.
void CopyDocument(const Source& source, const Catalogue&, Product& product) {
  if (!source.IsBelow("packed/")) return product.File(source.path, source.text);
  const std::string_view path = std::string_view(source.path).substr(std::string_view("packed/").size());
  const std::size_t slash = path.find('/');
  product.Packed(path.substr(0, slash), path.substr(slash + 1), source.text);
}

}  // namespace make
