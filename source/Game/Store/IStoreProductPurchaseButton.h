#pragma once

namespace Hostside {
class Button;
}

namespace Tarrowby {

// The component that shows the price of a product on its button.
class IStoreProductPurchaseButton {
public:
    virtual ~IStoreProductPurchaseButton() = default;
    virtual Hostside::Button &BuyButton() const = 0;
    virtual void SetLoadingIconVisible(bool isVisible) = 0;
};

}
