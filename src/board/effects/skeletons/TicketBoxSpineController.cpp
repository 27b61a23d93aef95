/*
 * Moves the ticket box between sorting layers to suit the requested clip. CollectionItem lifts it
 * to the effects layer, Close restores its initial order and layer, and other clips leave the
 * sorting alone.
 */
#include "board/effects/skeletons/TicketBoxSpineController.h"

#include "engine/assets/RegisterComponent.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/SortingOrders.h"

ENGINE_COMPONENT(TicketBoxSpineController);

namespace {
constexpr int BoardLayer = 0, EffectsLayer = 1;
}

void TicketBoxSpineController::ArrangeFor(::SpinePlayAnimationType type) {
  if (type == ::SpinePlayAnimationType::CollectionItem) {
    SetSortingLayerWithGivenInt(EffectsLayer);
    SetSortingOrderWithGivenLayer(ConstantsManager::SortingOrders().ticketBoxTicket, SortingLayerType::Animations);
  } else if (type == ::SpinePlayAnimationType::Close) {
    SetSortingOrderWithGivenLayer(InitialSortingOrder, static_cast<SortingLayerType>(InitialSortingLayer));
  }
}

void TicketBoxSpineController::OnTrackEntryOnComplete(const Engine::SkeletonEntry& entry) {
  // The reset comes before the base class handles the end of the clip, and it applies to whichever
  // clip has ended.
  SetSortingLayerWithGivenInt(BoardLayer);
  SetSortingOrderWithGivenLayer(ConstantsManager::SortingOrders().obstacle, SortingLayerType::Default);
  SpineController::OnTrackEntryOnComplete(entry);
}

void TicketBoxSpineController::OnSentBackToPool() {
  SetSortingLayerWithGivenInt(BoardLayer);  // a ticket may have been in flight
  SpineController::OnSentBackToPool();
}
