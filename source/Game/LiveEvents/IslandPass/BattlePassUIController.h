#pragma once

#include "Game/UI/Lists/ScrollObject.h"
#include "Game/UI/Sprites/ImageExtensions.h"

#include "Hostside/Frames/Routine.h"

namespace Hostside {
class Button;
class ClipPlayer;
class Label;
}

namespace Tarrowby {

class AirshipChasePlayerAirshipSpriteTable;
class BattlePassMainQuestModel;
class BattlePassPopup;
class BattlePassProgressBar;
class ITrackTier;
class ListView;
class PastryPassThemeData;

// One layout of the pass's popup: its header, and a row for each tier.
class BattlePassUIController final : public Component {
public:
    // The data of a row. The reward of a track is null if the track doesn't have this tier.
    struct TierData final : ScrollObjectData {
        using ScrollObjectData::ScrollObjectData;

        Ref<BattlePassMainQuestModel> QuestModel;
        Ref<BattlePassPopup> Popup;
        Ref<BattlePassUIController> Controller;
        std::shared_ptr<ITrackTier> RegularReward;
        std::shared_ptr<ITrackTier> PremiumReward;
    };

    void Setup(BattlePassMainQuestModel &questModel);
    // Jumps to the player's tier. If a win still has to be shown, this is the tier from before it. The popup must
    // already be visible.
    void ShowPresentTier();
    void OnSecond() const;
    void ShowOffer() const;
    void ScrollToIndex(int32_t index);
    // Called when the player has claimed an airship as a reward, and closed the popup that shows it.
    void OnClaimAnimationComplete();

    void Close();
    void ShowInfo() const;
    void HideInfo() const;
    void ShowPremiumInfo() const;

    static void Describe(TypeDescription<BattlePassUIController> type);

protected:
    void OnDestroyed() override { CleanupScrollRoutine(); }

private:
    static bool ShouldShowActivateButton(const BattlePassMainQuestModel &pass);
    void SetUpScrollView();
    void ExpandScrollView() const;
    std::vector<ListItem> CreateTierData();
    void ShowTheme(PastryPassThemeData *theme);
    void UpdateAirshipPromo();
    void CleanupScrollRoutine() { std::exchange(_scrollingRoutine, {}).Stop(); }
    void OnPurchaseCompleted(bool success);

    Ref<BattlePassPopup> popup;
    Ref<ListView> list;
    Ref<RectTransform> scrollViewRectTransform;
    Ref<BattlePassProgressBar> progressBar;
    Ref<Label> timerText;
    // The first is played when the paid track is bought. The second invites to buy it once all tiers have been reached.
    Ref<ClipPlayer> premiumUnlockAnimation, premiumButtonPulseAnimation;
    Ref<SceneObject> premiumUnlockButton;
    // These two may be null.
    Ref<SceneObject> raycastBlocker, claimRewardTabTween;

    // The parent of the season's own header.
    Ref<Transform> themeParent;
    Ref<Label> titleText;
    Ref<SceneObject> mainImageObject;
    // These name the two tracks. Hidden if there is only one track.
    Ref<SceneObject> freeRibbon, premiumRibbon;
    Ref<SceneObject> premiumBacking;
    Ref<Button> premiumRibbonButton;

    // These announce the next airship among the rewards, and the tier that brings it.
    Ref<SceneObject> airShipPromoContainer;
    WeakReferenceImage airshipWeakReferenceImage;
    Ref<AirshipChasePlayerAirshipSpriteTable> airshipSpriteTable;
    Ref<Label> airshipUnlockTier;
    Ref<SceneObject> arishipPromoStar;

    Ref<SceneObject> instantiatedObject;
    Ref<BattlePassMainQuestModel> model;
    Routine _scrollingRoutine;
};

}
