#include "store/offers/OfferBanners.h"

#include "engine/data/RegisterComponent.h"

ENGINE_COMPONENT(OfferBanners);
