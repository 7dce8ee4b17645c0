#pragma once

#include "Game/EventKit/Popups/EventPopup.h"
#include "Game/LiveEvents/Lemonade/RiraQuestModel.h"
#include "Game/UI/CanvasViewType.h"

#include "Engine/Services/BlockadeToken.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

class RiraAnimationController;
class RiraBuyAllProductBundle;
class RiraBuyOneProductBundle;

using RiraMainPopupConfig = UnderAgeSafePopupConfig<CanvasViewType::RIRA_SALE>;

// Sells Rira's drinks until one is bought or the time is up. A purchase plays in steps: the bought drink steps forward,
// its rewards are shown, it is drunk, and the popup closes.
class RiraMainPopupController final : public BaseEventPopup<RiraMainPopupConfig> {
public:
    void Display() override;
    void Hide(Action onHideComplete = {}) override;
    // Closes the popup. If questComplete is false, the drinks leave first.
    void Hide(bool questComplete);
    // Does nothing while the player is paying.
    void Close() override;

    static void Describe(TypeDescription<RiraMainPopupController> type);

private:
    RiraQuestModel *Sale() const { return dynamic_cast<RiraQuestModel *>(Model()); }

    void Bind();
    void Unbind();
    void OnSecond();

    void OnPurchaseStarted();
    void OnPurchaseOneComplete(bool success, RiraBuyOneProductBundle &bundle);
    void OnPurchaseAllComplete(bool success);
    void OnPurchaseOneRewardsComplete(RiraBuyOneProductBundle &bundle);
    void OnBuyOneFinalRewardAnimationComplete() { Close(); }
    void OnPurchaseAllRewardsComplete();
    void EndSale();

    std::vector<Ref<RiraBuyOneProductBundle>> buyOneBundles;
    Ref<RiraBuyAllProductBundle> buyAllRiraBundle;
    Ref<RiraAnimationController> animationController;
    Ref<Label> timerText;
    // All that can be bought. Ignores taps once something has been bought.
    Ref<CanvasGroup> offers;

    // Whether the popup was opened before the end of the sale, and so closes at the end.
    bool closesAtEnd = false;
    // Set while a purchase is under way.
    std::unique_ptr<Norvex::BlockadeToken> blockadeToken;
};

}
