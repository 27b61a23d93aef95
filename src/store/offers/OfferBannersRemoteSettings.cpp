/*
 * Registers the remote offer settings and answers where banners are active and how they rank.
 */
#include "store/offers/OfferBannersRemoteSettings.h"

#include <map>

#include "engine/data/EnumWords.h"
#include "engine/data/Record.h"
#include "sdk/core/remote_config/RemoteConfigDefinitionClass.h"

static const RemoteConfigDefinitionClass<OfferBannersRemoteSettings> offerBannersSettings;

bool OfferBannersRemoteSettings::IsActiveOn(OfferPlacementType placement) {
  // NoMoreLivesPopup and None both take the no-lives switch.
  return placement == OfferPlacementType::OutOfMovePopup   ? AddMovesOffersActive
         : placement == OfferPlacementType::LevelFailPopup ? FailRetryOffersActive
                                                           : NoLivesOffersActive;
}

int OfferBannersRemoteSettings::GetOfferBannerPriority(OfferBannersType offerBannersType) {
  std::map<std::string, int> priorities;
  std::string error;
  // Unreadable text gives every banner 0, so the carousel's stable sort keeps its list order.
  if (!Engine::ReadJson(OfferBannersPriorities, priorities, error)) return 0;
  const std::string name = Engine::EnumName(offerBannersType);
  if (!priorities.contains(name)) Log::Warning("No Remote Config Priority found for : {}", name);
  // A missing name is inserted with 0, which ranks it ahead of positive priorities.
  return priorities[name];
}
