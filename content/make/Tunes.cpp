// .tune: music that begins again where it ends.
#include <algorithm>
#include <cmath>
#include <random>

#include "content/make/Catalogue.h"
#include "content/make/Kinds.h"
#include "content/make/Synth.h"
#include "engine/audio/Wav.h"

namespace make {

namespace {

constexpr float Octave = 12;

struct Chord {
  int root = 0;            // semitones above A
  std::vector<int> tones;  // semitones above the root
};

// Reads "F#m7" or "C".
Chord ReadChord(const std::string& name) {
  static const std::map<std::string_view, std::vector<int>> kinds = {
      {"", {0, 4, 7}},           {"m", {0, 3, 7}},
      {"5", {0, 7, 12}},         {"sus2", {0, 2, 7}},
      {"sus4", {0, 5, 7}},       {"7", {0, 4, 7, 10}},
      {"m7", {0, 3, 7, 10}},     {"maj7", {0, 4, 7, 11}},
      {"m9", {0, 3, 7, 10, 14}}, {"maj9", {0, 4, 7, 11, 14}},
      {"add9", {0, 4, 7, 14}},   {"m6", {0, 3, 7, 9}}};
  constexpr std::array above = {0, 2, 3, 5, 7, 8, 10};  // semitones from A up to A, B, C, D, E, F and G
  const std::size_t letter = std::size_t(name.at(0) - 'A');
  const int sharp = name.size() > 1 && name[1] == '#';
  const auto kind = kinds.find(std::string_view(name).substr(1 + std::size_t(sharp)));
  if (letter >= above.size() || kind == kinds.end()) throw std::runtime_error("there is no chord '" + name + "'");
  const int root = above[letter] + sharp;
  return {root > 6 ? root - 12 : root, kind->second};
}

struct Note {
  float start = 0, held = 0;  // bars
  float hertz = 0;            // 0: a drum
};

// A pattern has a word for each bar, and the word has a sign for each equal part of the bar: '1', '2' ... play a tone
// of the chord, 'a', 'b' ... one of the scale, '*' the whole chord, 'x' a drum, '-' holds the note, '.' is silent.
class Score {
 public:
  explicit Score(const Json& text) : m_key(ReadChord(text.at("key"))) {
    for (const std::string& name : WordsIn(text.at("chords").get<std::string>())) m_chords.push_back(ReadChord(name));
  }
  std::size_t Bars() const { return m_chords.size(); }

  std::vector<Note> Read(const Json& voice) const {
    const std::vector<std::string> pattern = WordsIn(voice.at("pattern").get<std::string>());
    if (pattern.empty()) throw std::invalid_argument("a voice has an empty pattern");
    const std::string when = voice.value("when", "x");  // a sign for each equal part of the tune; '.': silent
    const float shift = voice.value("shift", 0.f);
    std::vector<Note> notes;
    for (std::size_t bar = 0; bar < Bars(); bar++) {
      if (when[bar * when.size() / Bars()] == '.') continue;
      const std::string& signs = pattern[bar % pattern.size()];
      const float part = 1 / float(signs.size());
      for (std::size_t i = 0; i < signs.size(); i++) {
        const float start = float(bar) + float(i) * part;
        if (signs[i] == '-') {
          for (Note& note : notes)
            if (note.start == notes.back().start) note.held += part;
        } else if (signs[i] == '*') {
          for (std::size_t tone = 0; tone < m_chords[bar].tones.size(); tone++)
            notes.push_back({start, 0, Hertz(char('1' + tone), m_chords[bar], shift)});
        } else if (signs[i] != '.') {
          notes.push_back({start, 0, Hertz(signs[i], m_chords[bar], shift)});
        }
      }
    }
    return notes;
  }

 private:
  float Hertz(char sign, const Chord& chord, float shift) const {
    if (sign == 'x') return 0;
    const bool isOfScale = sign >= 'a';
    static const std::vector<int> major = {0, 2, 4, 5, 7, 9, 11}, minor = {0, 2, 3, 5, 7, 8, 10};
    const std::vector<int>& tones = !isOfScale ? chord.tones : m_key.tones[1] == 3 ? minor : major;
    const auto step = std::size_t(sign - (isOfScale ? 'a' : '1'));
    const int root = isOfScale ? m_key.root : chord.root;
    const float semitones = float(root + tones[step % tones.size()]) + Octave * float(step / tones.size()) + shift;
    return 220 * std::pow(2.f, semitones / Octave);
  }

  Chord m_key;
  std::vector<Chord> m_chords;
};

// Plays notes into a ring: what is still heard at the end goes on at the beginning.
class Loop {
 public:
  Loop(const Score& score, const Json& text)
      : m_rate(text.value("rate", 22050)), m_bar(float(m_rate) * 240 / text.at("tempo").get<float>()),
        m_dry(std::size_t(m_bar * float(score.Bars()))), m_wet(m_dry.size()) {}

  // By chance each note is a little softer and later than written, as if a person played.
  void Play(const Json& voice, const Json& instrument, const std::vector<Note>& notes) {
    std::map<std::pair<float, float>, Samples> played;
    const float gain = voice.value("gain", 1.f), room = voice.value("room", 0.2f), loose = voice.value("loose", 0.15f);
    for (const Note& note : notes) {
      Samples& sound = played[{note.hertz, note.held}];
      if (sound.empty()) sound = Render(instrument, note);
      const float loudness = gain * (1 - loose * Chance());
      const auto start = std::size_t(note.start * m_bar + loose * Chance() * 0.03f * float(m_rate));
      for (std::size_t i = 0; i < sound.size(); i++) {
        m_dry[(start + i) % m_dry.size()] += sound[i] * loudness * (1 - room);
        m_wet[(start + i) % m_dry.size()] += sound[i] * loudness * room;
      }
    }
  }

  std::string Finish(const Json& text) {
    AddRoom(text.at("room"), m_rate, Ending::Loops, m_wet);
    for (std::size_t i = 0; i < m_dry.size(); i++) m_dry[i] += m_wet[i];
    Master(text.value("drive", 1.f), text.at("volume"), m_dry);
    return engine::MakeWav(m_dry, {.rate = m_rate});
  }

 private:
  float Chance() { return float(m_random()) / float(std::minstd_rand::max()); }

  // The layers of an instrument give their tones as multiples of the note's pitch.
  Samples Render(const Json& instrument, const Note& note) const {
    Json layers = instrument;
    for (Json& layer : layers) layer["held"] = note.held * m_bar / float(m_rate);
    const auto seed = 1 + unsigned(note.hertz);  // in a chord the same noise for all notes would ring
    return PlayLayers(layers, {.rate = m_rate, .pitch = note.hertz > 0 ? note.hertz : 1, .seed = seed});
  }

  int m_rate;
  float m_bar;  // samples
  Samples m_dry, m_wet;
  std::minstd_rand m_random{1};
};

}  // namespace

void MakeTune(const Source& source, const Catalogue& catalogue, Product& product) {
  const Json text = ReadJson(source, product), instruments = catalogue.Read("sounds/Music/instruments.json", product);
  if (text.is_null() || instruments.is_null()) return;
  const Score score(text);
  Loop loop(score, text);
  for (const Json& voice : text.at("voices"))
    loop.Play(voice, instruments.at(voice.at("play").get<std::string>()), score.Read(voice));
  std::string path = source.path;
  path.replace(0, std::string_view("sounds").size(), "Sounds").resize(path.rfind('.'));
  product.Resource(path + ".wav", loop.Finish(text));
}

}  // namespace make
