#pragma once

#include "Game/LiveEvents/LadderSales/LadderSalesQuestModel.h"
#include "Game/Map/Badges/StandardBadgeView.h"
#include "Game/Map/Badges/StandardEventModelBadge.h"

#include "Hostside/Animation/ClipPlayer.h"

namespace Tarrowby {

// The badge of a ladder sale. Its tag says whether a bundle is free.
class LadderSalesBadge final : public StandardEventModelBadge<LadderSalesQuestModel> {
public:
    static constexpr std::string_view LADDER_SALE_OFFERS_TAG = "ladder_sale_offers_tag";
    static constexpr std::string_view FREE = "free";

    static void Describe(TypeDescription<LadderSalesBadge> type);

protected:
    void OnStart() override;
    void UpdateProgress() override;
    void UpdateTimer(int64_t timeLeft) override { UpdateView(timeLeft); }
    float GetAnimationTimeInternal() const override { return 0; }

private:
    // Hides the badge from children if the sale isn't for them.
    void CheckCompliance();
    void UpdateView(int64_t timeLeft);
    void ShowTag(std::string_view textKey, const Ref<Material> &material, const Color &color,
                 const Ref<AnimationClip> &clip);

    Ref<StandardBadgeView> view;
    Ref<Label> redTagTmp;
    Ref<Material> freeTagMat, offerTagMat;
    Ref<ClipPlayer> animationComponent;
    Ref<AnimationClip> offersClip, freeClip;
    Ref<Image> salesTagImage;
    Color freeColor, offerColor;
    // The banner's colour when little time is left.
    Color progressBottomContainerColorOnLowTime;
};

}
