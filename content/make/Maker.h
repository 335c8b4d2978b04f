// How the content build is put together: sources in, game data out.
#pragma once
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/Json.h"
#include "engine/core/Math.h"
#include "engine/core/PlainText.h"

namespace make {

using engine::Json;
using engine::WordsIn;

// A file that a person wrote.
struct Source {
  std::string path;  // "shapes/weapons/S1_Rifle.shape"
  std::string text;

  std::string_view Name() const;                // "S1_Rifle"
  std::string_view Folder() const;              // "weapons": the folder in which the file stands
  bool IsBelow(std::string_view folder) const;  // "shapes/"
  bool EndsWith(std::string_view extension) const;
};
using Sources = std::map<std::string, Source, std::less<>>;

// What one maker has made. Paths are those that the game looks up, with their extension; only Asset takes them without.
class Product {
 public:
  void Resource(std::string_view path, std::string bytes);  // into the built-in folder
  void Asset(const std::string& path, const std::string& type, Json fields);
  void Standard(std::string_view path, std::string bytes);  // as Resource, unless a source makes the same path
  void Packed(std::string_view package, std::string_view path, std::string bytes);
  void Meta(std::string_view name, const Json& data);  // for the meta server
  void File(std::string path, std::string bytes);      // anywhere in the built tree

  // The maker goes on after a fault, and so do the others: all faults are told together, then the build fails.
  void Fault(std::string_view where, std::string_view what);

  void Add(Product&&);

  std::map<std::string, std::string> files, standards;
  std::vector<std::string> faults;
};

// Calls work(0) to work(count - 1) on all cores.
void InParallel(std::size_t count, const std::function<void(std::size_t)>& work);

// What `work` throws becomes a fault of `where`.
void Guarded(std::string_view where, Product& product, const std::function<void()>& work);

// As Guarded, for each row of a list. A fault names the row by its beginning.
void ForEachRow(const Json& rows, std::string_view where, Product& product,
                const std::function<void(const Json&)>& work);

// The text as JSON; malformed: a fault with the line, and null.
Json ReadJson(const Source&, Product& faults);
std::string WriteJson(const Json&);

std::string ResourcePath(std::string_view file);  // the path by which the game finds a built file; "": none

engine::Vec3 ToVec3(const Json& list);
double Rounded(float);  // tenths of millimetres are enough
Json ToList(engine::Vec3);
inline float Eased(float share) { return share * share * (3 - 2 * share); }  // slow at both ends

}  // namespace make
