#pragma once
#include <functional>
#include <memory>
#include <span>
#include <tuple>
#include <typeindex>
#include <utility>

#include "engine/core/Ref.h"
#include "game/foundation/Game.h"

namespace game {

// The services of the game: one object for each interface, made when first asked for, with the services that it needs.
// A service derives from Tracked, and cleans up in its destructor.
class IIoC {
 public:
  virtual ~IIoC() = default;

  // Register<IWeaponFactory, WeaponFactory, IResourceManager>(): made with a Ref to each of its needs, in this order.
  template <class Interface, class Service, class... Needs> void Register();
  // Throws if the interface has a service already. A `make` that gives null is asked again at the next request.
  template <class Interface> void Register(std::function<std::unique_ptr<Tracked>()> make) {
    RegisterAs(typeid(Interface), std::move(make));
  }

  template <class T> Ref<T> getClass() { return dynamic_cast<T*>(Get(typeid(T))); }  // null: nothing is registered
  template <class T> std::unique_ptr<T> createClass();                               // one more, the caller's own
  template <class T> bool containClass() const { return Contains(typeid(T)); }       // whether it was made already
  template <class T> void forAll(std::function<void(T&)> action);  // for each made service that is a T, oldest first
  template <class T> void remove() { Remove(typeid(T)); }          // the next request makes a new one
  virtual void RemoveAll() = 0;                                    // youngest first

 protected:
  virtual void RegisterAs(std::type_index, std::function<std::unique_ptr<Tracked>()> make) = 0;
  virtual Tracked* Get(std::type_index) = 0;
  virtual std::unique_ptr<Tracked> Create(std::type_index) = 0;
  virtual bool Contains(std::type_index) const = 0;
  virtual void Remove(std::type_index) = 0;
  virtual void ForAll(const std::function<void(Tracked&)>&) = 0;
};

using IServiceInitializer = void (*)(IIoC&);

struct TheGame {
  static IIoC& ioc();                                             // made on first use
  static void SetServices(std::span<const IServiceInitializer>);  // call it before ioc(); tests bring their own
};

struct IoCHelper {
  // Makes an object that gets its services like a registered one, but belongs to the caller.
  template <class T, class... Needs> static std::unique_ptr<T> instantiate(IIoC& ioc = TheGame::ioc()) {
    std::tuple<Ref<Needs>...> needs{ioc.getClass<Needs>()...};
    return std::apply([](auto&... need) { return std::make_unique<T>(need...); }, needs);
  }
};

// A member that finds its service at each use, so it survives a reset of all services.
template <class T> class LazyInjection {
 public:
  T* operator->() const { return instance().operator->(); }
  Ref<T> instance() const {
    if (!m_found) m_found = TheGame::ioc().getClass<T>();
    return m_found;
  }
  Ref<T> safeInstance() const { return m_found; }  // for destructors: gives the service found last, and makes none

 private:
  mutable Ref<T> m_found;
};

template <class Interface, class Service, class... Needs> void IIoC::Register() {
  Register<Interface>([this] { return IoCHelper::instantiate<Service, Needs...>(*this); });
}

template <class T> std::unique_ptr<T> IIoC::createClass() {
  std::unique_ptr<Tracked> made = Create(typeid(T));
  T* wanted = dynamic_cast<T*>(made.get());
  if (wanted) (void)made.release();
  return std::unique_ptr<T>(wanted);
}

template <class T> void IIoC::forAll(std::function<void(T&)> action) {
  ForAll([&](Tracked& service) {
    if (T* wanted = dynamic_cast<T*>(&service)) action(*wanted);
  });
}

}  // namespace game
