#pragma once
#include "engine/text/Label.h"
#include "foundation/Names.h"
#include "store/purchases/StoreTypes.h"

// Shows the ribbon of a store item.
class BadgeController : public Component {
 public:
  Ref<Object> badge;
  Ref<Engine::Label> badgeText;

  void SetBadge(const Iap::BadgeInfo* badgeInfo);  // null hides the ribbon

 private:
  BOOST_DESCRIBE_CLASS(BadgeController, (Component), (badge, badgeText), (), ())
};
