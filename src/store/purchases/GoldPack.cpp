/*
 * Maps the type of a purchase popup to the pack it sells: amount, gold cost, analytics screen and
 * kind of reward. Amount and cost are read from the remote config on each call, so a pack that is
 * kept does not follow later config changes.
 */
#include "store/purchases/GoldPack.h"

#include "analytics/GameScreenNames.h"
#include "foundation/config/RemoteConfigs.h"

GoldPack GoldPack::Of(PurchasePopupType type) {
  using Config = RemoteConfigs;
  using Kind = Game::EventSystem::ProgressiveEvent::EventRewardType;
  switch (type) {
    case PurchasePopupType::RocketBooster:
      return {Config::RocketBoosterPurchaseAmount, Config::RocketBoosterPurchaseCost,
              GameScreenNames::RocketBoosterPurchase, Kind::RocketBooster};
    case PurchasePopupType::BombBooster:
      return {Config::BombBoosterPurchaseAmount, Config::BombBoosterPurchaseCost, GameScreenNames::BombBoosterPurchase,
              Kind::BombBooster};
    case PurchasePopupType::ColorBlasterBooster:
      return {Config::ColorBlasterBoosterPurchaseAmount, Config::ColorBlasterBoosterPurchaseCost,
              GameScreenNames::ColorBlasterBoosterPurchase, Kind::ColorBlasterBooster};
    case PurchasePopupType::TileBreaker:
      return {Config::TileBreakerPurchaseAmount, Config::TileBreakerPurchaseCost, GameScreenNames::TileBreakerPurchase,
              Kind::TileBreakerPower};
    case PurchasePopupType::RowBreaker:
      return {Config::RowBreakerPurchaseAmount, Config::RowBreakerPurchaseCost, GameScreenNames::RowBreakerPurchase,
              Kind::RowBreakerPower};
    case PurchasePopupType::ColumnBreaker:
      return {Config::ColumnBreakerPurchaseAmount, Config::ColumnBreakerPurchaseCost,
              GameScreenNames::ColumnBreakerPurchase, Kind::ColumnBreakerPower};
  }
  // Reached by a type without a case above. Amount and cost are 0, and Reward keeps its
  // value-initialized default.
  return {0, 0, "undefined"};
}
