// Debug options that tune the rules and the look of the board.
#include "board/grid/BoardSettings.h"
#include "board/hints/HintFx.h"
#include "board/items/ThemeManager.h"
#include "board/specials/propeller/PropellerConfiguration.h"
#include "engine/device/DebugOption.h"
#include "events/boosts/TriplePlaneEventManager.h"
#include "foundation/config/RemoteConfigs.h"

using Engine::DebugOption;

namespace {

// Makes a switch that also refreshes the propeller configuration. The lambdas keep a reference to
// the key, so it must live as long as the option; the static fields passed below do.
DebugOption PropellerSwitch(const char* name, bool& key) {
  return DebugOption::Switch(
      "Propellers", name, [&key] { return key; },
      [&key](bool isOn) {
        // Written before the configuration is set up again, so that the setup finds the new value.
        key = isOn;
        PropellerConfiguration::InitWithConfiguration();
      });
}

void SetPropellerBlasterComboType(int type) {
  RemoteConfigs::PropellerBlasterComboType = type;
  PropellerConfiguration::InitWithConfiguration();
}

// Sets the board's switch and, if the event manager exists, the event's own flag to the same
// value, on as well as off. The configuration is set up last, after both have changed.
void ForceTriplePlane(bool isOn) {
  BoardSettings::ForceTriplePlane = isOn;
  if (const auto& event = TriplePlaneEventManager::Instance()) event->HasLevelStartedWithActiveEvent = isOn;
  PropellerConfiguration::InitWithConfiguration();
}

// The option's range of 0 to 99 is only an outer limit; the ids that count are the keys of the
// dictionary. With the keys 1 and 4, asking for 2 fails with "takes one of 1 4".
void SetTheme(int id) {
  ThemeManager& themes = *ThemeManager::Instance();
  if (themes.themeDictionary.contains(id)) return themes.UpdateThemeIndexFromDebugOptions(id);
  std::string message = "takes one of";
  for (const auto& [known, theme] : themes.themeDictionary) message += Format(" {}", known);
  throw std::runtime_error(message);
}

void SetBackground(int index) {
  ThemeManager& themes = *ThemeManager::Instance();
  const auto count = std::ssize(themes.backgroundInformationList);
  // Only the upper end is checked, since the option's range begins at 0. With 5 backgrounds, 4 is
  // the last index taken and 5 is refused.
  if (index >= count) throw std::runtime_error(Format("takes a whole number from 0 to {}", count - 1));
  themes.UpdateBackgroundSpriteIndexFromDebugOptions(index);
}

// Folds three flags into the position of a word in the hint-fx choice: 0 off, 1 hint, 2 link, 3
// mixed. If several flags are set, the first one asked wins.
int GetHintFx() {
  return HintFx::IsAdvancedHintFxActive    ? 1
         : HintFx::IsAdvancedLinkFxActive  ? 2
         : HintFx::IsAdvancedMixedFxActive ? 3
                                           : 0;
}

// The reverse of GetHintFx. It writes all three flags, so at most one stays on: 2 sets the link
// flag and clears the other two, and 0 clears them all.
void SetHintFx(int index) {
  HintFx::IsAdvancedHintFxActive = index == 1;
  HintFx::IsAdvancedLinkFxActive = index == 2;
  HintFx::IsAdvancedMixedFxActive = index == 3;
}

// Options given a plain variable just write it; those with a getter and a setter need a check, a
// conversion or a refresh. The theme and background getters show 0 while there is no ThemeManager.
// The words of link-mask are cast to MaskTypeOnLink by position, so their order has to match the
// enum's values.
const DebugOption boardOptions[] = {
    DebugOption::Number(
        "Propellers", "propeller-blaster-combo", 0, 9, [] { return RemoteConfigs::PropellerBlasterComboType; },
        SetPropellerBlasterComboType),
    PropellerSwitch("weak-propeller", RemoteConfigs::WeakPropellerIsActive),
    PropellerSwitch("weak-propeller-big-combo", RemoteConfigs::WeakPropellerBigDoubleCombo),
    PropellerSwitch("triple-propeller", RemoteConfigs::TriplePropellerIsActive),
    PropellerSwitch("triple-weak-propeller", RemoteConfigs::TripleWeakPropellerIsActive),
    DebugOption::Switch(
        "Propellers", "force-triple-plane", [] { return BoardSettings::ForceTriplePlane; }, ForceTriplePlane),

    DebugOption::Number(
        "Tuning", "theme", 0, 99, [] { return ThemeManager::Instance() ? ThemeManager::Instance()->ThemeId() : 0; },
        SetTheme),
    DebugOption::Number(
        "Tuning", "background", 0, 99,
        [] { return ThemeManager::Instance() ? ThemeManager::Instance()->BackgroundInformationIndex() : 0; },
        SetBackground),
    DebugOption::Choice("Tuning", "hint-fx", {"off", "hint", "link", "mixed"}, GetHintFx, SetHintFx),
    DebugOption::Choice(
        "Tuning", "link-mask", {"none", "dark", "transparent"},
        [] { return static_cast<int>(BoardSettings::MaskTypeOnLink); },
        [](int index) { BoardSettings::MaskTypeOnLink = static_cast<MaskTypeOnLink>(index); }),
    DebugOption::Real("Tuning", "link-mask-alpha", 0, 1, 0.05f, BoardSettings::MaskTypeOnLinkAlpha),
    DebugOption::Switch("Tuning", "tester-mode", BoardSettings::IsTesterModeActive),
    DebugOption::Switch("Tuning", "force-double-blaster", BoardSettings::ForceDoubleColorBlaster),
    DebugOption::Switch("Tuning", "fall-without-delay", BoardSettings::UseZeroDelay),
    DebugOption::Real("Tuning", "fall-speed", 1, 100, 1, BoardSettings::PieceMoveSpeed),
    DebugOption::Real("Tuning", "link-start-delay", 0, 1, 0.01f, BoardSettings::PieceLinkDamageStartDelay),
    DebugOption::Real("Tuning", "link-end-delay", 0, 1, 0.01f, BoardSettings::PieceLinkDamageEndDelay),
    DebugOption::Real("Tuning", "blaster-speed", 0.1f, 5, 0.1f, BoardSettings::ColorBlasterAnimationSpeedMultiplier),
    DebugOption::Real("Tuning", "caravan-speed", 0.1f, 5, 0.1f, BoardSettings::CaravanSpeedMultiplier),
    DebugOption::Switch("Tuning", "nudge-linkable", BoardSettings::LinkAoeOnlyLinkableActive),
    DebugOption::Switch("Tuning", "nudge-others", BoardSettings::LinkAoeExceptLinkableActive),
    DebugOption::Real("Tuning", "nudge-distance", 0, 0.5f, 0.005f, BoardSettings::AoeMoveDistanceMultiplier),
};

}  // namespace
