#pragma once
#include <cstddef>
#include <cstdint>
#include <functional>
#include <type_traits>
#include <typeinfo>

namespace engine {

// Whatever a Ref can follow: scene objects, components, assets, services. Made and ended on the main thread.
class Tracked {
 public:
  Tracked();
  virtual ~Tracked();
  Tracked(const Tracked&) = delete;
  Tracked& operator=(const Tracked&) = delete;

  // A number that no other object of this process ever gets.
  std::uint32_t Id() const { return m_id; }

 protected:
  // From now on every Ref to it reads as none, although the memory is still there.
  void Forget();

 private:
  friend class Life;
  std::uint32_t m_slot, m_id;
};

// Remembers an object by its slot and id, and tells later whether it still exists.
class Life {
 public:
  Life() = default;
  explicit Life(const Tracked& object) : m_slot(object.m_slot), m_id(object.m_id) {}
  static Life Endless() { return Life(0, EndlessId); }

  bool IsOver() const { return s_idsBySlot[m_slot] != m_id; }
  std::uint32_t Id() const { return m_id; }

 private:
  friend class Tracked;
  // Slot 0 belongs to no object and always holds this id. So a default Life, with slot 0 and id 0, is over, and
  // Endless() never is.
  static constexpr std::uint32_t EndlessId = ~0u;
  static std::uint32_t* s_idsBySlot;

  Life(std::uint32_t slot, std::uint32_t id) : m_slot(slot), m_id(id) {}
  std::uint32_t m_slot = 0, m_id = 0;
};

[[noreturn]] void ThrowNone(const std::type_info& wanted);

// A handle that may be kept across frames. T is a Tracked type, or an interface that a Tracked object implements.
template <class T> class Ref {
 public:
  Ref(std::nullptr_t = nullptr) {}
  Ref(T* object) : m_object(object) {
    if (!object) return;
    if constexpr (std::is_base_of_v<Tracked, T>) {
      m_life = Life(*object);
    } else {
      m_life = Life(dynamic_cast<const Tracked&>(*object));
    }
  }
  Ref(T& object) : Ref(&object) {}
  Ref(T* part, const Tracked& whole) : m_object(part), m_life(whole) {}  // `part` ends with `whole`
  template <class U>
    requires(!std::is_same_v<U, T> && std::is_convertible_v<U*, T*>)
  Ref(const Ref<U>& derived) : m_object(derived.Get()), m_life(derived.m_life) {}

  // False: it was never set, or its object is destroyed.
  explicit operator bool() const { return !m_life.IsOver(); }
  // Throws std::logic_error when there is no object; that ends the running callback.
  T* operator->() const {
    if (m_life.IsOver()) ThrowNone(typeid(T));
    return m_object;
  }
  T& operator*() const { return *operator->(); }
  // To be used in the current call only. Null: there is no object.
  T* Get() const { return m_life.IsOver() ? nullptr : m_object; }

  // Equal: both were set to the same object, even if that is destroyed by now. `ref == nullptr` is true for a destroyed
  // object, too.
  friend bool operator==(const Ref& a, const Ref& b) { return a.m_life.Id() == b.m_life.Id(); }
  friend bool operator==(const Ref& a, std::nullptr_t) { return !a; }

 private:
  template <class> friend class Ref;
  friend std::hash<Ref>;
  T* m_object = nullptr;
  Life m_life;
};

}  // namespace engine

template <class T> struct std::hash<engine::Ref<T>> {
  std::size_t operator()(const engine::Ref<T>& ref) const { return ref.m_life.Id(); }
};
