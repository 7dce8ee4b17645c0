/*
 * Fills the store rows that start no purchase: a translated heading, a button that runs an action
 * held in its data, a button that plays a video ad, and a text with side margins. On setup the
 * base class goes first, then the row adds its own part. Rows are pooled, so one object shows
 * different data over time. A watched video is only announced as an event, which StorePopup
 * answers by closing.
 */
#include "Game/Store/Screen/PlainRows.h"

#include "Game/Adverts/IVideoAdService.h"
#include "Game/Events/StoreEvents.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Frames/Console.h"

namespace Tarrowby {

using Norvex::Services;

void BannerScrollObject::SetupWithData(const ListItem &newItem, int itemIndex, bool asDummy) {
    ScrollObjectV2::SetupWithData(newItem, itemIndex, asDummy);
    // Data of another kind, or null, leaves the label with the text it had.
    if (const auto *data = dynamic_cast<const StoreScrollObjectData *>(newItem.get()))
        bannerLabel->SetText(Services::Translation()->Translate(data->StoreProductLayout->TitleKey()));
}

void MoreButtonScrollObject::SetupWithData(const ListItem &newItem, int itemIndex, bool asDummy) {
    ScrollObjectV2::SetupWithData(newItem, itemIndex, asDummy);
    // The cast gives null for any other kind of data. MoreButtonClick then does nothing, so the
    // action of an earlier item can't stay behind.
    moreButtonData = std::dynamic_pointer_cast<const MoreButtonScrollObjectData>(newItem);
}

void MoreButtonScrollObject::ResetOnGettingPooled() {
    ScrollObjectV2::ResetOnGettingPooled();
    // Gives up the row's share of the data, so a row waiting in the pool neither keeps it alive
    // nor acts on a click.
    moreButtonData = nullptr;
}

// Keeps the data alive, because the row loses it during the call.
void MoreButtonScrollObject::MoreButtonClick() {
    if (const auto data = moreButtonData)
        data->OnMoreButtonClickAction();
}

void ProductVideoAdLivesStoreScrollObject::SetupWithData(const ListItem &newItem, int itemIndex, bool asDummy) {
    ScrollObjectV2::SetupWithData(newItem, itemIndex, asDummy);
    buttonLabel->SetText(Services::Translation()->Translate("exclusive_ad_booster_button"));
}

void ProductVideoAdLivesStoreScrollObject::OnWatchButtonPressed() {
    Console::Log("Watch button pressed");
    const Norvex::ServiceRef<IVideoAdService> adverts;
    // The placement has to be set before Play, which isn't told it.
    adverts->SetPlacement(WendalVideoAdsPlacements::OOL, false);
    // The callback is static and needs no row, so it still works if this row has been pooled or
    // destroyed by the time the video ends.
    adverts->Play(&ProductVideoAdLivesStoreScrollObject::OnWatched);
}

void ProductVideoAdLivesStoreScrollObject::OnWatched(bool success) {
    if (success)
        Services::Event()->Dispatch<StoreVideoAdWatched>();
}

void PurchaseDisclaimerScrollObject::SetupWithData(const ListItem &newItem, int itemIndex, bool asDummy) {
    ScrollObjectV2::SetupWithData(newItem, itemIndex, asDummy);
    const Label *text = GetComponentInChildren<Label>();
    if (!text)
        return;
    // Only the left, right and top edges are set; the bottom keeps its offset. If the anchors span
    // a parent 600 units wide, the text runs from 20 to 580 and is 560 wide.
    RectTransform &area = *text->GetRectTransform();
    area.SetOffsetMin({Margin, area.OffsetMin().y});
    area.SetOffsetMax({-Margin, 0});
}

void BannerScrollObject::Describe(TypeDescription<BannerScrollObject> type) {
    type.Base<ScrollObjectV2>().Fields<&BannerScrollObject::bannerLabel>();
}
void MoreButtonScrollObject::Describe(TypeDescription<MoreButtonScrollObject> type) {
    type.Base<ScrollObjectV2>().Methods<&MoreButtonScrollObject::MoreButtonClick>();
}
void ProductVideoAdLivesStoreScrollObject::Describe(TypeDescription<ProductVideoAdLivesStoreScrollObject> type) {
    using Self = ProductVideoAdLivesStoreScrollObject;
    type.Base<ScrollObjectV2>().Fields<&Self::buttonLabel>().Methods<&Self::OnWatchButtonPressed>();
}
void PurchaseDisclaimerScrollObject::Describe(TypeDescription<PurchaseDisclaimerScrollObject> type) {
    type.Base<ScrollObjectV2>();
}
// The text is separate from the C++ name, so renaming the class doesn't change it.
DESCRIBED_TYPE(BannerScrollObject, "Tarrowby.BannerScrollObject")
DESCRIBED_TYPE(MoreButtonScrollObject, "Tarrowby.MoreButtonScrollObject")
DESCRIBED_TYPE(ProductVideoAdLivesStoreScrollObject, "Tarrowby.ProductVideoAdLivesStoreScrollObject")
DESCRIBED_TYPE(PurchaseDisclaimerScrollObject, "Tarrowby.PurchaseDisclaimerScrollObject")

}
