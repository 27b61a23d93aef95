// STAND-IN: the general popups. Whoever builds one deletes its line here, and the file with the last line.
#include "foundation/signals/LeaderboardSignals.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "foundation/signals/LevelStartSignals.h"
#include "foundation/signals/MetaSceneSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "foundation/signals/TutorialSignals.h"
#include "ui/framework/ScreenRoute.h"

const ScreenRoute PopupStandInRoutes[] = {
    ScreenRoute::StandIn<SuperPowerPanelButtonClickSignal>("PurchasePopup"),
    ScreenRoute::StandIn<UI::Popups::Booster::BoosterUIItemPurchasePopSignal>("PurchasePopup"),
    ScreenRoute::StandIn<RequestShowSuperPowerUnlockedPopup>("SuperPowerUnlockedPopup"),
    ScreenRoute::StandIn<RequestShowDoubleBoosterTooltip>("DoubleBoosterTooltip"),
    ScreenRoute::StandIn<RequestShowHintLoadingWindow>("HintLoadingWindow"),
    ScreenRoute::StandIn<RequestShowConfirmationPopup>("ConfirmationPopup"),
    ScreenRoute::StandIn<RequestShowInternetNeededPopup>("InternetNeededPopup"),
    ScreenRoute::StandIn<RequestFacebookLoginStatusPopup>("ConnectionStatusInformationPopup"),
    ScreenRoute::StandIn<RequestShowForceUpdateNeeded>("NoNewLevelsYetPopup"),
    ScreenRoute::StandIn<RequestMetaScenePopup>("MetaScenePopup"),
};
