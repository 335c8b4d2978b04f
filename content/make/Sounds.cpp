// .sound: one file is one group.
#include "content/make/Kinds.h"
#include "content/make/Synth.h"
#include "engine/audio/Wav.h"

namespace make {

namespace {

constexpr int Rate = 32000;
constexpr float Peak = 0.9f;  // of every sound; how loud it is played is the group's affair

// What comes after the last audible moment is only memory.
void CutSilence(Samples& samples) {
  constexpr float Audible = 0.002f;
  while (samples.size() > 1 && std::abs(samples.back()) < Audible) samples.pop_back();
}

// From one sample to the next to full loudness is a click of its own, the same before every shot.
void SoftenBegin(Samples& samples) {
  constexpr std::size_t Count = Rate / 2000;
  for (std::size_t i = 0; i < std::min(Count, samples.size()); ++i) samples[i] *= float(i) / Count;
}

Samples Play(const Json& sound, const Take& take) {
  Samples samples = PlayLayers(sound.at("layers"), take);
  AddRoom(sound.value("room", Json()), take.rate, Ending::RingsOut, samples);
  SoftenBegin(samples);
  Master(sound.value("drive", 0.f), Peak, samples);
  CutSilence(samples);
  return samples;
}

class Group {
 public:
  Group(const Source& source, Product& product)
      : m_path(source.path.substr(std::string_view("sounds/").size())), m_product(product) {
    m_path.resize(m_path.rfind('.'));
  }

  // As many takes as "vary" says: nothing sounds the same twice. Without a name they are counted.
  void Add(const std::string& name, const Json& sound) {
    const int count = sound.value("vary", 1);
    for (int i = 1; i <= count; i++) {
      const std::string number = std::to_string(i);
      const std::string take = name.empty() ? number : count == 1 ? name : name + "_" + number;
      const std::string clip = "Sounds/" + m_path + "_" + take;
      const float looseness = count == 1 ? 0 : 0.1f;
      m_product.Resource(
          clip + ".wav",
          engine::MakeWav(Play(sound, {.rate = Rate, .seed = unsigned(i), .looseness = looseness}), {.rate = Rate}));
      Json variation{{"name", name.empty() ? take : name}, {"clip", clip}};
      for (const char* key : {"volume", "pitch"})
        if (sound.contains(key)) variation[key] = sound[key];
      m_variations.push_back(std::move(variation));
    }
  }

  void Write(const Json& text, std::string_view name) {
    Json group{{"variations", std::move(m_variations)}, {"bus", text.value("bus", "SFX")}};
    for (const char* key : {"voices", "nearDistance", "farDistance", "hush"})
      if (text.contains(key)) group[key] = text[key];
    m_product.Resource("Audio/AudioGroups/" + m_path + ".prefab",
                       WriteJson({{"name", name}, {"components", {{"SoundGroup", std::move(group)}}}}));
  }

 private:
  std::string m_path;
  Product& m_product;
  Json m_variations = Json::array();
};

}  // namespace

// Its sounds have names that code asks for, or it is one sound.
void MakeSound(const Source& source, const Catalogue&, Product& product) {
  const Json text = ReadJson(source, product);
  if (text.is_null()) return;
  Group group(source, product);
  if (text.contains("variations")) {
    for (const auto& [name, sound] : text["variations"].items()) group.Add(name, sound);
  } else {
    group.Add("", text);
  }
  group.Write(text, source.Name());
}

}  // namespace make
