#pragma once

#include "Game/Store/Screen/StoreScrollObjectData.h"

#include "Hostside/Text/Label.h"

// The rows of the store that sell nothing.
namespace Tarrowby {

// The heading of a section.
class BannerScrollObject final : public ScrollObjectV2 {
public:
    void SetupWithData(const ListItem &newItem, int itemIndex, bool asDummy) override;

    static void Describe(TypeDescription<BannerScrollObject> type);

private:
    Ref<Label> bannerLabel;
};

class MoreButtonScrollObject final : public ScrollObjectV2 {
public:
    void SetupWithData(const ListItem &newItem, int itemIndex, bool asDummy) override;
    void ResetOnGettingPooled() override;
    void MoreButtonClick();

    static void Describe(TypeDescription<MoreButtonScrollObject> type);

private:
    std::shared_ptr<const MoreButtonScrollObjectData> moreButtonData;
};

// Gives lives for watching a video.
class ProductVideoAdLivesStoreScrollObject final : public ScrollObjectV2 {
public:
    void SetupWithData(const ListItem &newItem, int itemIndex, bool asDummy) override;
    void OnWatchButtonPressed();

    static void Describe(TypeDescription<ProductVideoAdLivesStoreScrollObject> type);

private:
    static void OnWatched(bool success);

    Ref<Label> buttonLabel;
};

class PurchaseDisclaimerScrollObject final : public ScrollObjectV2 {
public:
    // The distance of the text from both sides, in canvas units.
    static constexpr float Margin = 20;

    void SetupWithData(const ListItem &newItem, int itemIndex, bool asDummy) override;

    static void Describe(TypeDescription<PurchaseDisclaimerScrollObject> type);
};

}
