#pragma once

#include "Foundation/Signal.h"
#include "Game/Store/IStoreContext.h"

namespace Hostside {
class Material;
class Sprite;
}

// The components with which other screens show an offer of the store.
namespace Tarrowby {

class ProductContentContext;

// A place on a card for the offer of a location. Without an offer it takes no room.
class IOfferContainerComponent {
public:
    virtual ~IOfferContainerComponent() = default;
    // Without a location it is its own.
    virtual void Initialize(std::string_view overrideLocation, Action purchaseButtonCallback) = 0;
    virtual bool IsShowing() const = 0;
    virtual void Cleanup() = 0;
};

class IProductBundleOffer {
public:
    virtual ~IProductBundleOffer() = default;
    virtual void Setup(const ProductContentContext &context) = 0;
    // None keeps the picture that is there.
    virtual void UpdateUI(Hostside::Sprite *background, Hostside::Sprite *icon, Hostside::Sprite *titleBanner) = 0;
    virtual void UpdateTitleText(int32_t levelDifficulty, Hostside::Material *fontMaterial) = 0;
};

}
