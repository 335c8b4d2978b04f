#pragma once
#include <cstdint>

namespace engine {

class Tracked {  // whatever a Ref can follow: scene objects, components, assets, services
 public:
  Tracked();
  virtual ~Tracked();
  Tracked(const Tracked&) = delete;
  std::uint32_t Id() const;  // "instance id", "hash code": never given twice in a process
};
template <class T> class Ref {  // T: a Tracked type, or an interface that a Tracked object implements
 public:
  Ref(std::nullptr_t = nullptr);
  Ref(T* object);
  Ref(T& object);
  template <class U> Ref(const Ref<U>& derived);
  explicit operator bool() const;  // false: never set, or destroyed since
  T* operator->() const;
  T& operator*() const;               // none: throws std::logic_error, which ends the running callback
  T* Get() const;                     // nullptr when none; for the current call only
  bool operator==(const Ref&) const;  // same object, dead or alive; `ref == nullptr` means none. Hashable
};

}  // namespace engine
