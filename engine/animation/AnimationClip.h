#pragma once
#include <string>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/assets/Record.h"
#include "engine/core/Event.h"
#include "engine/core/Math.h"

namespace engine {

// One channel of a clip, ready to be played. A turn is a quaternion's x, y, z, w, or three angles in degrees.
class KeyTrack {
 public:
  enum class Kind { Numbers, Turn, Angles };

  KeyTrack(Kind kind, bool straight) : m_kind(kind), m_straight(straight) {}

  void Add(float time, Vec4 value);  // in order of time; two keys at one time make a jump
  bool IsEmpty() const { return m_times.empty(); }
  Vec4 At(float time) const;  // turns are quaternions, even if the keys are angles; their length may differ from 1

 private:
  Kind m_kind;
  bool m_straight;
  std::vector<float> m_times;
  std::vector<Vec4> m_values;
};

struct AnimationClip : Asset {  // .anim
  struct Channel {
    std::string object;                    // a child's name or path; "": the animated object itself
    std::string what;                      // "position", "rotation", "scale" or "Component.field"
    std::vector<std::vector<float>> keys;  // each: time, then the numbers
    bool straight = false;                 // false: moves slowly near each key; true: evenly
  };
  struct Call {
    float time = 0;
    std::string method;
    Value argument;
  };

  float length = 0;
  bool loop = false;
  Vec2 move{0};    // root motion: metres a second right and forward
  float turn = 0;  // root motion: degrees a second
  std::vector<Channel> channels;
  std::vector<Call> calls;

  std::vector<KeyTrack> tracks;  // one for each channel, made by OnLoad; a bad channel's is empty
  void OnLoad() override;

  static void Fields(auto&& field) {
    field(Names<&AnimationClip::length, &AnimationClip::loop, &AnimationClip::move, &AnimationClip::turn,
                &AnimationClip::channels, &AnimationClip::calls>);
  }
};

}  // namespace engine
