#pragma once

#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/EventKit/Quests/IBaseQuestModel.h"

#include "Engine/UI/Screens/CanvasView.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

namespace Norvex {
class IRewardSource;
}

namespace Tarrowby {

class TierChallengeCakeComponent;
class TierChallengeOptInQuestModel;
class TierChallengeQuestModel;
class TierChallengeRewardComponent;
struct SoftPurchaseSuccess;

// The screen of the tier challenge: the cake, its prizes, the stars, and the buttons to enter and to play. Whenever the
// game's flow leads here, the screen sets the animation trigger for the result of the last level. The clips then call
// the functions below.
//
// Parts that show a quest are bound to the run while it is active, else to the opt-in quest.
class TierChallengeCanvasView final : public Norvex::CanvasView,
                                      public Norvex::IComponentBinderOf<IBaseQuestModel *>,
                                      public Norvex::IComponentBinderOf<Norvex::IEventModel *> {
public:
    // What the player can do: enter, or play on.
    enum class BakingChallengePopupStateType : int32_t { OptIn = 0, Progress = 2 };

    BakingChallengePopupStateType BakingChallengePopupState() const { return state; }

    void ShowView() override;
    void HideView() override;
    void BindComponents() override;
    void RegisterComponentToBind(Norvex::IBindableComponent &component) override;

    void LoadTierChallengeWorld();

    // --- The chef, who speaks ---

    void SwapProgressSpeechBubble();
    void SwapSpeechBubbleOnExpiration();
    void SwapSpeechBubbleOnMainReset();
    void EnableDisableCharacters(bool enable);
    // Calls EnableDisableCharacters, but only while the player can enter the challenge.
    void EnableDisableCharactersOptInCheck(bool enable);

    // --- What a level has brought ---

    void LevelingUp();
    void AnimateStar();
    // Shows the next gift at the end of the meter, and beside it the gift that was reached.
    void SetBonusGift();
    void ResetBonusGift();
    void UpdateRewards();
    void UpdateNextTier();
    void UpdateCake();
    void DeactivateCake();
    // If no rewards are left to show, such as after a restart, the flow goes on at once.
    void ShowUnifiedRewards(bool hideGetRewards);
    void OnHideFail();

    // --- Entering ---

    void OnInfo();
    void OnInfoX() { OnInfoClose(true); }
    void OnInfoContinue() { OnInfoClose(false); }
    void OnOptInX();
    void OnOptIn(bool isFree);
    void OnFreeOptIn() { OnOptIn(true); }
    void OnPurchase();
    void ShowVideo();

    static void Describe(TypeDescription<TierChallengeCanvasView> type);

protected:
    void OnCreated() override;

    virtual void UpdateOptInTimerOnSecond();
    virtual void UpdateTimerOnSecond();

private:
    static TierChallengeOptInQuestModel *Entry();
    // Returns the run even while it isn't active.
    static TierChallengeQuestModel *Run();
    static bool IsOptInActive();
    static bool IsMainActive();
    static bool IsMainPreviouslyCompleted();
    static bool IsMainPreviouslyExpired();
    // Whether the run's time ended before its last level was won.
    static bool ExpirationCase() { return IsMainPreviouslyExpired() && !IsMainPreviouslyCompleted(); }
    // Whether the challenge has ended, and no run may still be played.
    static bool IsExpired();

    void SetAnimatorTriggerAndUpdate(std::string_view name);
    void OnDoTierChallengeFlow();
    void ShowProgress(TierChallengeQuestModel &run);
    void ShowEntry(const TierChallengeOptInQuestModel &entry, const TierChallengeQuestModel &run);
    void ExitChallenge();
    void FlowReset();
    void SetupComponent(Norvex::IBindableComponent &component) const;
    void RefreshComponentBindings();

    void Say(std::string_view key);
    void SayHowTheLastRunWent(const TierChallengeQuestModel &run);
    void HandleProgressSpeech(const TierChallengeQuestModel &run);
    // Lets the chef speak of a bonus that was just reached. Returns false if there is none.
    bool DisplayBonusDialog(const TierChallengeQuestModel &run);

    void ShowRewardIcons(const TierChallengeQuestModel &run, const Dictionary &prizes);
    bool HasExpired(bool showExpired);
    void ShowTryAgain();

    void OnInfoClose(bool xClick);
    void UpdateRetryButtons();
    void SetRetryButtons(bool isFreeOptInOpened);
    void DeactivateRetryButtons();
    // Whether the challenge has ended while the player looked at the buttons. If so, also shows its end, so that nobody
    // pays for a run that can't begin.
    bool IsTooLateToEnter();
    bool CanPlayVideoAd();
    void AfterAd(bool result);
    void OnSoftPurchaseSuccess(SoftPurchaseSuccess &event);

    Ref<Label> speechBubble;
    Ref<Image> StarFiller;
    Ref<SceneObject> MainOptInButton;
    Ref<SceneObject> MainPlayButton;
    Ref<SceneObject> RetryFreeButton;
    Ref<SceneObject> RetryBuyButton;
    Ref<SceneObject> RetryWatchAdButton;
    Ref<Label> RetryCostPerEntryText;
    Ref<Label> RetryFreeText;
    Ref<SceneObject> StarBonusGift;
    Ref<SceneObject> StarPerfectGift;
    Ref<SceneObject> SideBonusGift;
    Ref<SceneObject> SidePerfectGift;
    Ref<SceneObject> StarBonusBadge;
    Ref<SceneObject> StarPerfectBadge;
    Ref<TierChallengeCakeComponent> cake;
    // Ordered from the lowest tier.
    std::vector<Ref<TierChallengeRewardComponent>> rewards;
    Ref<ScriptableSoftStoreItem> OptInStoreItem;
    std::vector<Ref<SceneObject>> characters;

    BakingChallengePopupStateType state = BakingChallengePopupStateType::OptIn;
    SoftStoreItem *currentItem = nullptr;
    bool adViewSaved = false;
    // Whether a video can be watched is determined only once for each visit; canPlayAdSaved tells that this was done.
    bool canPlayAdSaved = false;
    bool canPlayAd = false;
};

}
