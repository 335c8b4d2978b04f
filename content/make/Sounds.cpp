// .sound: each file becomes one group of sounds.
#include "content/make/Kinds.h"
#include "content/make/Synth.h"
#include "engine/audio/Wav.h"

namespace make {

namespace {

constexpr int Rate = 32000;
constexpr float Peak = 0.9f;  // loudest sample of every sound; its group says how loud it is played

// Cuts off what comes after the last audible moment: it would only take memory.
void CutSilence(Samples& samples) {
  constexpr float Audible = 0.002f;
  while (samples.size() > 1 && std::abs(samples.back()) < Audible) samples.pop_back();
}

// Lets a sound rise in half a millisecond: a jump to full loudness is a click, the same before every shot.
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

// Adds as many takes as "vary" says, so that nothing sounds the same twice. Takes without a name are numbered.
void AddTakes(const std::string& path, const std::string& name, const Json& sound, Json& variations, Product& product) {
  const int count = sound.value("vary", 1);
  for (int i = 1; i <= count; i++) {
    const std::string number = std::to_string(i);
    const std::string take = name.empty() ? number : count == 1 ? name : name + "_" + number;
    const std::string clip = "Sounds/" + path + "_" + take;
    const Samples samples = Play(sound, {.rate = Rate, .seed = unsigned(i), .looseness = count == 1 ? 0 : 0.1f});
    product.Resource(clip + ".wav", engine::MakeWav(samples, {.rate = Rate}));
    Json& variation = variations.emplace_back(Json{{"name", name.empty() ? take : name}, {"clip", clip}});
    for (const char* key : {"volume", "pitch"})
      if (sound.contains(key)) variation[key] = sound[key];
  }
}

}  // namespace

// The file describes several sounds, by the names that code asks for, or a single one.
void MakeSound(const Source& source, const Catalogue&, Product& product) {
  const Json text = ReadJson(source, product);
  if (text.is_null()) return;
  std::string path = source.path.substr(std::string_view("sounds/").size());
  path.resize(path.rfind('.'));
  Json group{{"variations", Json::array()}, {"bus", text.value("bus", "SFX")}};
  const Json sounds = text.value("variations", Json{{"", text}});
  for (const auto& [name, sound] : sounds.items()) AddTakes(path, name, sound, group["variations"], product);
  for (const char* key : {"voices", "nearDistance", "farDistance", "hush"})
    if (text.contains(key)) group[key] = text[key];
  product.Resource("Audio/AudioGroups/" + path + ".prefab",
                   WriteJson({{"name", source.Name()}, {"components", {{"SoundGroup", std::move(group)}}}}));
}

}  // namespace make
