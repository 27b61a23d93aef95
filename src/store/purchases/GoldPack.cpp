#include "store/purchases/GoldPack.h"

#include "foundation/config/RemoteConfigs.h"

GoldPack GoldPack::Of(PurchasePopupType type) {
  using Config = RemoteConfigs;
  using Kind = Game::EventSystem::ProgressiveEvent::EventRewardType;
  switch (type) {
    case PurchasePopupType::RocketBooster:
      return {Config::RocketBoosterPurchaseAmount, Config::RocketBoosterPurchaseCost, "rocket_booster_purchase",
              Kind::RocketBooster};
    case PurchasePopupType::BombBooster:
      return {Config::BombBoosterPurchaseAmount, Config::BombBoosterPurchaseCost, "bomb_booster_purchase",
              Kind::BombBooster};
    case PurchasePopupType::ColorBlasterBooster:
      return {Config::ColorBlasterBoosterPurchaseAmount, Config::ColorBlasterBoosterPurchaseCost,
              "color_blaster_booster_purchase", Kind::ColorBlasterBooster};
    case PurchasePopupType::TileBreaker:
      return {Config::TileBreakerPurchaseAmount, Config::TileBreakerPurchaseCost, "tile_breaker_purchase",
              Kind::TileBreakerPower};
    case PurchasePopupType::RowBreaker:
      return {Config::RowBreakerPurchaseAmount, Config::RowBreakerPurchaseCost, "row_breaker_purchase",
              Kind::RowBreakerPower};
    case PurchasePopupType::ColumnBreaker:
      return {Config::ColumnBreakerPurchaseAmount, Config::ColumnBreakerPurchaseCost, "column_breaker_purchase",
              Kind::ColumnBreakerPower};
  }
  return {0, 0, "undefined"};
}
