#pragma once
#include <boost/mp11/algorithm.hpp>
#include <string>

#include "engine/base/Describe.h"
#include "engine/data/Kinds.h"

enum class ModuleType {
  RemoteConfig = 0,
  CrashMonitoring = 1,
  Ad = 2,
  Authentication = 3,
  Analytic = 4,
  AppTracking = 5,
  HelpDesk,
  RemoteNotification,
  GDPR,
  ATT,
  CMP
};

// Describes an installed module.
struct ModuleInfo {
  std::string name;
};

// Looks up installed adapters by their base class, which identifies the type of module.
namespace Brivanta::MarketingSDK::Core::GenericUtilities {

template <class Base>
using ModuleClass = typename Engine::Kinds<Base>::Kind;

// Returns the named adapter, or the first one if the name is empty. Returns null if it is not installed.
template <class Base>
const ModuleClass<Base>* GetModuleClassType(std::string_view moduleName = {}) {
  const auto& all = Engine::Kinds<Base>::All();
  return moduleName.empty() && !all.empty() ? &all.front() : Engine::Kinds<Base>::Find(moduleName);
}

template <class Base, class Dummy>
std::shared_ptr<Base> CreateInstanceFromTypeName(const ModuleClass<Base>* type = GetModuleClassType<Base>()) {
  return type ? type->Make() : std::make_shared<Dummy>();
}

// Returns a public static field of a described class by name, or `otherwise`.
template <class T, class Type>
T GetStaticFieldWithReflection(std::string_view name, T otherwise) {
  using namespace boost::describe;
  boost::mp11::mp_for_each<describe_members<Type, mod_public | mod_static>>([&](auto field) {
    if constexpr (std::is_convertible_v<decltype(field.pointer), const T*>)
      if (name == field.name) otherwise = *field.pointer;
  });
  return otherwise;
}

}  // namespace Brivanta::MarketingSDK::Core::GenericUtilities
