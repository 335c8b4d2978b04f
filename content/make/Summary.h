// All that was made, in so few numbers that one can read what a change has changed. For tests.
#pragma once
#include <algorithm>
#include <cmath>
#include <map>
#include <regex>
#include <set>
#include <span>
#include <string>
#include <vector>

#include "content/make/Maker.h"
#include "engine/assets/files/PackageFiles.h"
#include "engine/audio/Wav.h"
#include "engine/core/Files.h"
#include "engine/render/Mesh.h"

#define STB_IMAGE_IMPLEMENTATION
#define STB_IMAGE_STATIC
#define STBI_ONLY_PNG
#define STBI_NO_STDIO
#pragma clang diagnostic push
#pragma clang diagnostic ignored "-Wunused-function"
#include <stb/stb_image.h>
#pragma clang diagnostic pop

namespace make {

// The mean of several rows of numbers, place by place.
class Mean {
 public:
  void Add(std::span<const double> numbers, double weight = 1) {
    m_sums.resize(numbers.size());
    for (std::size_t i = 0; i < numbers.size(); ++i) m_sums[i] += numbers[i] * weight;
    m_weight += weight;
  }
  std::vector<double> Numbers() const {
    std::vector<double> numbers = m_sums;
    for (double& number : numbers) number /= m_weight;
    return numbers;
  }
  double Weight() const { return m_weight; }

 private:
  std::vector<double> m_sums;
  double m_weight = 0;
};

class Summary {
 public:
  // Leaves out texts, and files that were only copied from the sources.
  Summary(const Product& product, const Sources& sources) {
    for (const auto& [path, source] : sources) m_copied.insert(source.text);
    for (const auto& [path, bytes] : product.files) {
      if (path.ends_with(".zip") && path.find("/high/") != path.npos) AddPackage(bytes);
      const bool isText = path.starts_with("resources/Locales/") || path.ends_with(".ui");
      if ((path.starts_with("resources/") || path.starts_with("meta/")) && !isText) Add(path, bytes);
    }
  }

  // The line "Sounds/Weapons/Rifle" has the mean of all takes of that sound, the line "Weapons/S" the values of all
  // documents of weapons, like "Weapons/S1_Rifle/S1_Rifle".
  std::map<std::string, Json> Lines() const {
    std::map<std::string, Json> lines{
        {"*.mesh", "middle x, y, z, normal x, y, z, red, green, blue, paint, glow, shade, area"},
        {"*.png", "red, green, blue, alpha, of it on the left, above, width, height"},
        {"*.wav", "loudness, sharpness, loudness of the first quarter, seconds"},
        {"*.json", "all values; of long lists a digest of words and whole numbers, then least, most, mean, mean step"}};
    for (const auto& [name, values] : m_values) lines[name] = Shortened(values);
    for (const auto& [name, mean] : m_measured)
      for (const double number : mean.Numbers()) lines[name].push_back(Rounded(float(number)));
    return lines;
  }

 private:
  static Json Shortened(const std::vector<Json>& values) {
    constexpr std::size_t Long = 240;
    if (std::ranges::all_of(values, [&](const Json& value) { return value == values[0]; })) return values[0];
    if (const Json all = values; all.dump().size() < Long) return all;
    std::string exact;
    std::vector<double> others;
    for (const Json& value : values) {
      if (value.is_number_float())
        others.push_back(value);
      else
        exact += value.dump();
    }
    Json few = Json::array();
    if (!exact.empty()) few.push_back(engine::Md5(exact).substr(0, 6));
    if (others.empty()) return few;
    Mean mean;
    for (double last = others[0]; const double number : others)
      mean.Add(std::array{number, std::abs(number - std::exchange(last, number))});
    const auto [least, most] = std::ranges::minmax(others);
    for (const double number : {least, most, mean.Numbers()[0], mean.Numbers()[1]})
      few.push_back(Rounded(float(number)));
    return few;
  }

  void AddPackage(const std::string& bytes) {
    std::string fault;
    const auto package = engine::PackageFiles::Open(bytes, fault);
    for (const std::string& name : package->FilesBelow("")) Add("resources/" + name, package->Read(name).value());
  }

  void Add(const std::string& path, const std::string& bytes) {
    if (m_copied.contains(bytes)) return;
    static const std::regex ends("^resources/|\\.\\w+$"), take("_?[0-9]+(_[0-9]+\\w*)?$"), number("[0-9][^/]*"),
        file("/[^/]*$");
    const std::string whole = std::regex_replace(path, ends, "");
    const auto measured = [&](const std::vector<double>& numbers) {
      m_measured[std::regex_replace(whole, take, "")].Add(numbers);
    };
    if (path.ends_with(".wav")) return measured(MeasureSound(bytes));
    if (path.ends_with(".png")) return measured(MeasurePicture(bytes));
    if (path.ends_with(".mesh")) return measured(MeasureMesh(bytes));
    static const std::regex ofGun("^(Motion/\\w+/S[0-9]\\w*)/.*");
    if (std::smatch gun; std::regex_match(whole, gun, ofGun)) return AddDocument(gun[1], "", Json::parse(bytes));
    const std::string name = std::regex_replace(whole, number, "");
    const bool isOnItsOwn = path.ends_with(".anim") || name.starts_with("Maps/") || name.starts_with("meta/");
    AddDocument(isOnItsOwn ? name : std::regex_replace(name, file, ""), "", Json::parse(bytes));
  }

  // Adds each value of a document to the line that is named after document and key: "meta/cfg damage". Documents below
  // Motion/ have a single line for all their values: nobody would read them key by key.
  void AddDocument(const std::string& name, const std::string& key, const Json& value) {
    if (!value.is_structured())
      return m_values[name + key].push_back(value.is_number_float() ? Json(Rounded(value.get<float>())) : value);
    const bool hasKeys = value.is_object() && !name.starts_with("Motion/");
    for (const auto& [part, inner] : value.items())
      if (name != "meta/accounts" || part != "d")  // skips guns' values: meta/cfg has them, too
        AddDocument(name, hasKeys && part.find_first_of("/0123456789") == part.npos ? " " + part : key, inner);
  }

  static std::vector<double> MeasureSound(const std::string& bytes) {
    const char* fault = "";
    const engine::WavData sound = engine::ReadWav(bytes, fault).value();
    const std::size_t count = sound.samples.size();
    Mean mean;
    for (std::size_t i = 1; i < count; ++i) {
      const double now = sound.samples[i] / 32768.0, last = sound.samples[i - 1] / 32768.0;
      mean.Add(std::array{std::abs(now), std::abs(now - last), i < count / 4 ? std::abs(now) : 0});
    }
    std::vector<double> numbers = mean.Numbers();
    numbers.push_back(double(count) / sound.rate);
    return numbers;
  }

  static std::vector<double> MeasurePicture(const std::string& bytes) {
    int width = 0, height = 0, channels = 0;
    const std::unique_ptr<stbi_uc, void (*)(void*)> pixels(
        stbi_load_from_memory(reinterpret_cast<const stbi_uc*>(bytes.data()), int(bytes.size()), &width, &height,
                              &channels, 4),
        stbi_image_free);
    Mean mean;
    for (int i = 0; i < width * height; ++i) {
      const stbi_uc* pixel = pixels.get() + 4 * i;
      const double alpha = pixel[3] / 255.0;
      mean.Add(std::array{alpha * pixel[0] / 255, alpha * pixel[1] / 255, alpha * pixel[2] / 255, alpha,
                          i % width < width / 2 ? alpha * pixel[1] / 255 : 0,
                          i / width < height / 2 ? alpha * pixel[1] / 255 : 0});
    }
    std::vector<double> numbers = mean.Numbers();
    numbers.insert(numbers.end(), {double(width), double(height)});
    return numbers;
  }

  static std::vector<double> MeasureMesh(const std::string& bytes) {
    const engine::MeshData mesh = engine::MeshData::FromBytes(bytes).value();
    Mean mean;
    for (std::size_t i = 0; i < mesh.indices.size(); i += 3) {
      const auto at = [&](std::size_t corner) { return mesh.vertices[mesh.indices[i + corner]]; };
      const engine::Vec3 a = at(0).position, b = at(1).position, c = at(2).position;
      for (const std::size_t corner : {0, 1, 2}) {
        const auto& [place, normal, rgba, bone, uv, uv1] = at(corner);
        const engine::Color color = engine::FromRgba(rgba);
        const std::array<double, 12> numbers{place.x, place.y, place.z, normal.x, normal.y, normal.z,
                                             color.r, color.g, color.b, color.a,  uv.x,     uv.y};
        mean.Add(numbers, glm::length(glm::cross(b - a, c - a)) / 6);
      }
    }
    std::vector<double> numbers = mean.Numbers();
    numbers.push_back(mean.Weight());
    return numbers;
  }

  std::set<std::string_view> m_copied;
  std::map<std::string, std::vector<Json>> m_values;  // values of documents, by the name of their line
  std::map<std::string, Mean> m_measured;
};

}  // namespace make
