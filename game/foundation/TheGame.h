#pragma once
#include <functional>
#include <memory>
#include <span>
#include "engine/core/Ref.h"
#include "game/foundation/Game.h"

namespace game {

// The services of the game: one object for each interface, made when first asked for, with the services that it needs.
// A service derives from Tracked. Its end is its destructor.
struct IIoC {
  virtual ~IIoC() = default;

  // Register<IWeaponFactory, WeaponFactory, IResourceManager>(): made with a Ref to each of its needs, in this order.
  template <class Interface, class Service, class... Needs> void Register();
  template <class Interface> void Register(std::function<std::unique_ptr<Tracked>()> make);  // null: asked again

  template <class T> Ref<T> getClass();                     // none: nothing registered
  template <class T> bool containClass() const;             // made already
  template <class T> void forAll(std::function<void(T&)>);  // made ones that are a T, oldest first
  template <class T> void remove();                         // ends it; the next request makes a new one
  virtual void RemoveAll() = 0;                             // youngest first
};

using IServiceInitializer = void (*)(IIoC&);

struct TheGame {
  static IIoC& ioc();                                             // built on first use
  static void SetServices(std::span<const IServiceInitializer>);  // before that; tests bring their own
};

struct IoCHelper {
  // An object of one's own with services given to it, kept by nobody else.
  template <class T, class... Needs> static std::unique_ptr<T> instantiate(IIoC& = TheGame::ioc());
};

// A member that finds its service at each use, so it survives a reset of all services.
template <class T> struct LazyInjection {
  T* operator->() const { return instance().operator->(); }
  Ref<T> instance() const;
  Ref<T> safeInstance() const;  // the last one found; makes nothing, so it suits destructors
};

}  // namespace game
