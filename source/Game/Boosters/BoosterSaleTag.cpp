/*
 * Shows a sale tag while its booster is on sale. Each Follow first drops the earlier subscription,
 * so the end of a sale is handled once.
 */
#include "Game/Boosters/BoosterSaleTag.h"

#include "Game/LiveEvents/HappyHour/IHappyHourHelper.h"

#include "Engine/Services/Services.h"

namespace Tarrowby {

void BoosterSaleTag::Follow(Image *tag, std::string_view boosterName) {
    Release();
    image = tag;
    if (!image)
        return;
    const Norvex::ServiceRef<IHappyHourHelper> sale;
    image->SetEnabled(sale && sale->IsBoosterItemOnSale(boosterName));
    if (sale)
        sale->HappyHourEnded.Add(Delegate(this, &BoosterSaleTag::HandleHappyHourEnded));
}

void BoosterSaleTag::Release() {
    if (const Norvex::ServiceRef<IHappyHourHelper> sale; sale)
        sale->HappyHourEnded.Remove(Delegate(this, &BoosterSaleTag::HandleHappyHourEnded));
}

void BoosterSaleTag::HandleHappyHourEnded() {
    Release();
    // Release leaves image set, so the tag can still be hidden here.
    if (image)
        image->SetEnabled(false);
}

}
