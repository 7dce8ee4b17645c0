#pragma once

#include "Game/Analytics/IPopUpDataSource.h"
#include "Game/EventKit/Popups/EventPopup.h"
#include "Game/LiveEvents/TreasureHunt/RewardPreview.h"
#include "Game/LiveEvents/TreasureHunt/TreasureHuntGEMModel.h"
#include "Game/LiveEvents/TreasureHunt/TreasureHuntPopupConfig.h"

#include "Engine/Services/BusHandlers.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Canvas/FlowLayoutGroup.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

namespace Norvex {
struct ScreenOrientationChangeEvent;
}

namespace Tarrowby {

class GenericRewardTooltip;

// One chest of the trail. Each of its pips fills once enough levels are won, and the last one opens the chest.
class TreasureHuntChestIcon final : public Component {
public:
    struct ChestPip {
        Ref<SceneObject> pipObject;
        Ref<SceneObject> pipFill;

        static void Describe(TypeDescription<ChestPip> type);
    };

    Signal<TreasureHuntChestIcon, TreasureHuntChestIcon &> OnClickEvent;

    int32_t ChestIndex() const { return chestIndex; }
    void SetPips(int32_t totalPips, int32_t currentTier, int32_t levelsWon, int32_t levelsPerPip);
    void SetAlpha(float alpha) { canvasGroup->SetAlpha(alpha); }
    void OnClick() { OnClickEvent.Raise(*this); }

    static void Describe(TypeDescription<TreasureHuntChestIcon> type);

private:
    // There must be at least four.
    std::vector<ChestPip> chestPips;
    int32_t chestIndex = 0;
    Ref<CanvasGroup> canvasGroup;
};

// Invites to the hunt. Its button begins the first time window and leads to the hunt's own popup.
class TreasureHuntOptInPopup final : public BaseEventPopup<TreasureHuntPopupConfig>, public IPopUpDataSource {
public:
    void OnOptInButtonClicked();
    void OnShowComplete() override;
    void OnHideComplete() override;

    std::string GetPopupCd(std::string_view) const override { return "TreasureHuntOptInPopup"; }

    static void Describe(TypeDescription<TreasureHuntOptInPopup> type);

private:
    bool displayMainPopup = false;
};

// The trail of chests. It starts the hunt's time windows, counts them down, and opens the chests that were won.
class TreasureHuntPopup final : public BaseEventPopup<TreasureHuntPopupConfig>, public IPopUpDataSource {
public:
    void OnShowComplete() override;
    void OnHideComplete() override;

    void OnStartWindowButtonClicked();
    void OnInfoButtonClicked(bool open);
    // Shows what is in the chest.
    void OnTreasureChestClicked(const TreasureHuntChestIcon &chest, int32_t tier);
    void OnOrientationChanged(Norvex::ScreenOrientationChangeEvent &event);
    void SetOrientation();
    // Animates how the way to a chest fills, the chest grows, and its reward is shown.
    void UnlockChest(int32_t tier, bool chestUnlocked);

    std::string GetPopupCd(std::string_view) const override { return "TreasureHuntPopup"; }

    static void Describe(TypeDescription<TreasureHuntPopup> type);

protected:
    bool Setup() override;

private:
    struct WonRewards final : Norvex::IRewardSource {
        std::optional<std::string> Id() const override { return id; }
        std::optional<std::string> DisplayName() const override { return {}; }
        std::string Context() const override { return std::string(Norvex::RewardConstants::Context::FREE); }

        std::string id;
    };

    static constexpr float TRAIL_TIME = 2;
    static constexpr float GROW_TIME = 0.8f;

    void Refresh();
    void Refresh(TreasureHuntUserData &data);
    void FillTrail(int32_t tier);
    void SetChestLooks(int32_t tier);
    void SetPips(const TreasureHuntUserData &data);
    void SetBottomContainer(TreasureHuntState state);
    void UpdateChestTimer();
    Routine PlayRewardSequence(int32_t tier, float trailTime, bool chestUnlocked, float growTime);
    void ShowRewardFlow();
    void CloseIfRewarded();

    void OnChestIconClicked(TreasureHuntChestIcon &chest);
    void ListenToChests(bool listen);

    // One of them arranges the chests, depending on the orientation.
    Ref<HorizontalLayoutGroup> horizontalFitter;
    Ref<VerticalLayoutGroup> verticalFitter;
    // Indexed by tier: the chests, and the paths that lead to them.
    std::vector<Ref<TreasureHuntChestIcon>> orderedChestIcons;
    std::vector<Ref<Image>> pathElements;
    Ref<SceneObject> buttonContainer;
    Ref<SceneObject> bottomChestContainer;
    Ref<Label> bottomChestText;
    Ref<Label> bottomChestTimer;
    Ref<Label> bottomTextDescription;
    Ref<ClipPlayer> rewardAnimation;
    // Text keys. The first three take the number of a level, the others how many levels must be won, and how soon.
    std::string levelTextKey;
    std::string inProgressDescriptionKey;
    std::string inProgressDescriptionKeyRR;
    std::string startNewHuntKey;
    std::string startNewHuntAfterLossKey;
    // Indexed by tier.
    std::vector<Ref<Sprite>> rewardChestSprites;
    std::vector<Ref<Sprite>> rewardOpenChestSprites;
    Ref<Image> rewardChestWinAnimationImage;
    Ref<Image> rewardChestOpenImage;
    Ref<Image> rewardChestBottomImage;
    Ref<GenericRewardTooltip> rewardTooltip;

    Ref<TreasureHuntGEMModel> treasureModel;
    RewardPreview preview;
    WonRewards wonRewards;
    Routine rewardSequence;
    // Opens a won chest once the popup is shown. Empty if none is waiting.
    Action unlockWhenShown;
    Norvex::BusHandlers handlers;
};

}
