/*
 * Keeps the shared time suffixes in step with the language. Enabling fills them and subscribes to
 * language changes; disabling unsubscribes but leaves the last suffixes in place.
 */
#include "foundation/utils/LocalizationUtils.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/text/Terms.h"
#include "foundation/signals/CurrencyHudSignals.h"

ENGINE_COMPONENT(LocalizationUtils);

void LocalizationUtils::OnEnabled() {
  Translate();
  Engine::Terms::Current().LanguageChanged.Add(this, &LocalizationUtils::OnLanguageChanged);
}

void LocalizationUtils::OnDisabled() {
  Engine::Terms::Current().LanguageChanged.Remove(this, &LocalizationUtils::OnLanguageChanged);
}

void LocalizationUtils::OnLanguageChanged() {
  // The suffixes are replaced before the signal goes out, so its listeners already read the new
  // ones.
  Translate();
  Signals::Get<LanguageChangedSignal>().Dispatch();
}

void LocalizationUtils::Translate() {
  const Engine::Terms& terms = Engine::Terms::Current();
  DaySuffix = terms.Text("DaySuffix");
  HourSuffix = terms.Text("HourSuffix");
  MinuteSuffix = terms.Text("MinuteSuffix");
  SecondSuffix = terms.Text("SecondSuffix");
}
