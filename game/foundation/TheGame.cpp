#include "game/foundation/TheGame.h"

#include <algorithm>
#include <stdexcept>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/core/Engine.h"

namespace game {
namespace {

class IoC final : public Tracked, public IIoC {
 public:
  void RemoveAll() override {
    // A service may ask for others while it ends, which makes them anew: the second round removes those.
    for (int round = 0; round < 2; ++round) {
      std::vector<std::type_index> made = Made();
      std::for_each(made.rbegin(), made.rend(), [this](std::type_index type) { Remove(type); });
    }
  }

 protected:
  using Make = std::function<std::unique_ptr<Tracked>()>;

  void RegisterAs(std::type_index type, Make make) override {
    if (!m_factories.try_emplace(type, std::move(make)).second) {
      throw std::logic_error(std::string("registered twice: ") + type.name());
    }
  }

  Tracked* Get(std::type_index type) override {
    if (type == typeid(IIoC)) return this;
    if (auto service = Find(type); service != m_services.end()) return service->object.get();
    std::unique_ptr<Tracked> made = Create(type);
    if (!made) return nullptr;
    return m_services.emplace_back(type, std::move(made)).object.get();
  }

  std::unique_ptr<Tracked> Create(std::type_index type) override {
    const auto factory = m_factories.find(type);
    return factory == m_factories.end() ? nullptr : factory->second();
  }

  bool Contains(std::type_index type) const override { return Find(type) != m_services.end(); }

  void Remove(std::type_index type) override {
    auto service = Find(type);
    if (service == m_services.end()) return;
    const std::unique_ptr<Tracked> ending = std::move(service->object);
    m_services.erase(service);
  }

  void ForAll(const std::function<void(Tracked&)>& action) override {
    for (std::type_index type : Made()) {
      if (auto service = Find(type); service != m_services.end()) action(*service->object);
    }
  }

 private:
  struct Service {
    Service(std::type_index itsType, std::unique_ptr<Tracked> itself) : type(itsType), object(std::move(itself)) {}
    std::type_index type;
    std::unique_ptr<Tracked> object;
  };

  std::vector<Service>::iterator Find(std::type_index type) {
    return std::ranges::find(m_services, type, &Service::type);
  }
  std::vector<Service>::const_iterator Find(std::type_index type) const {
    return std::ranges::find(m_services, type, &Service::type);
  }
  std::vector<std::type_index> Made() const {
    std::vector<std::type_index> types;
    for (const Service& service : m_services) types.push_back(service.type);
    return types;
  }

  std::unordered_map<std::type_index, Make> m_factories;
  std::vector<Service> m_services;  // in the order in which they were made
};

struct Services {
  std::span<const IServiceInitializer> initializers;
  IoC ioc;
  bool isBuilt = false;
};

Services& AllServices() {
  static Global<Services> services;
  return *services;
}

}  // namespace

IIoC& TheGame::ioc() {
  Services& services = AllServices();
  if (!std::exchange(services.isBuilt, true)) {
    Engine::Current().AtEnd([] { AllServices().ioc.RemoveAll(); });
    for (IServiceInitializer initialize : services.initializers) initialize(services.ioc);
  }
  return services.ioc;
}

void TheGame::SetServices(std::span<const IServiceInitializer> initializers) {
  AllServices().initializers = initializers;
}

}  // namespace game
