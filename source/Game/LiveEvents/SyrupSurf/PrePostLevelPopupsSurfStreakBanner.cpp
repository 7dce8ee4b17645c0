/*
 * Binds the first active streak to the banner and plays the step from the tier that the player saw
 * last to the current one. The model's snapshot holds that last seen tier, so Bind first uses it
 * as the starting point for the bar and the shell, and only then takes a new one. While bound, a
 * ticker refreshes the remaining time. Unbind leaves the ticker and stops the animations.
 */
#include "Game/Cards/PrePostLevelPopupsBanners.h"
#include "Game/EventKit/EventLookup.h"
#include "Game/LiveEvents/SyrupSurf/SurfStreakViews.h"
#include "Game/LiveEvents/WinStreak/WinStreakPopupConfigs.h"
#include "Game/LiveEvents/WinStreak/WinStreakQuestModels.h"

#include "Engine/Services/SecondTicker.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

// The streak's banner on the cards before and after a level. Animates what has changed since the player last saw it.
class PrePostLevelPopupsSurfStreakBanner final : public PrePostLevelPopupsEventBanner {
    using Self = PrePostLevelPopupsSurfStreakBanner;

public:
    const Type &EventModelType() const override { return Type::Of<SurfStreakQuestModel>(); }
    void Bind() override;
    void Unbind() override;

    void SetTimerText();
    // Called by the mascot's clip.
    void OnCharacterAnimComplete();
    // Called by the info button.
    void OpenEventInfoPopup();

    static void Describe(TypeDescription<Self> type);

private:
    // Needs a bound model, so callers check surfStreakQuestModel first.
    int32_t TierCount() const { return int32_t(surfStreakQuestModel->Tiers().Count()); }

    Ref<SceneObject> timerBarObject;
    Ref<Label> timeRemainingText;
    Ref<SurfStreakProgressBarComponent> progressBarComponent;
    Ref<SurfStreakV2RewardBoostersComponent> rewardBoostersComponent;
    // May be null.
    Ref<SceneObject> infoButton;
    // Shows the level's goals, since this banner takes their usual place on the card. May be null.
    Ref<LevelGoalsBannerComponent> levelGoalsBanner;

    // Null when Bind found no active streak, and again after Unbind. Methods that the ticker or a
    // clip may call have to allow for that.
    Ref<SurfStreakQuestModel> surfStreakQuestModel;
};

void PrePostLevelPopupsSurfStreakBanner::Bind() {
    PrePostLevelPopupsEventBanner::Bind();
    if (levelGoalsBanner)
        levelGoalsBanner->SetupView(false);
    surfStreakQuestModel = FindFirstActiveQuest<SurfStreakQuestModel>();
    // Without a streak the bar reads 0/0, no boosters are shown and the ticker is not followed.
    if (!surfStreakQuestModel) {
        timerBarObject->SetActive(false);
        progressBarComponent->SetupProgressBar(0, 0);
        rewardBoostersComponent->Setup(0, {}, 0);
        return;
    }
    SurfStreakQuestModel &streak = *surfStreakQuestModel;
    const int32_t tier = streak.CurrentTier();
    SetTimerText();
    timerBarObject->SetActive(streak.ShowTimerFlag());
    // The bar starts at the snapshot's tier and moves to the current one: from tier 2 to 3 of 5,
    // it fills from 0.4 to 0.6. If the new snapshot were taken before this, both tiers would be
    // equal and nothing would move.
    progressBarComponent->SetupProgressBar(streak.PureSnapshotTier(), TierCount());
    progressBarComponent->UpdateAndAnimateProgress(tier, TierCount());
    std::vector<std::string> boosters = streak.GetBoostersForTier(tier);
    std::erase(boosters, "");
    // The snapshot's tier decides how the shell appears: an equal tier shows it open, a new tier
    // opens it with stars, and a fall from 3 to 0 closes it.
    rewardBoostersComponent->Setup(tier, boosters, streak.PureSnapshotTier());
    if (streak.SnapshotTier() == tier && streak.ReachedMaxTier())
        progressBarComponent->UpdateAndAnimateProgress(tier, TierCount());
    // The banner on the next card will animate what has changed since this snapshot.
    streak.TakeSnapshotOfData();
    SecondTicker::Follow({this, &Self::SetTimerText}, streak.ShowTimerFlag());
    if (infoButton)
        infoButton->SetActive(streak.ShowInfoButton());
}

void PrePostLevelPopupsSurfStreakBanner::Unbind() {
    // Done even if Bind returned early and never followed the ticker.
    SecondTicker::Leave({this, &Self::SetTimerText});
    surfStreakQuestModel = nullptr;
    progressBarComponent->Cleanup();
    rewardBoostersComponent->Reset();
    PrePostLevelPopupsEventBanner::Unbind();
}

void PrePostLevelPopupsSurfStreakBanner::SetTimerText() {
    // A hidden banner keeps its old text until the next call that finds it visible.
    if (Host()->IsActiveInHierarchy())
        timeRemainingText->SetText(surfStreakQuestModel ? surfStreakQuestModel->GetTimeRemainingFormattedString()
                                                        : "0s");
}

void PrePostLevelPopupsSurfStreakBanner::OnCharacterAnimComplete() {
    SetTimerText();
    // A bar that is still moving goes on from its present fill, and one that has arrived keeps its
    // value. At the last tier the glow starts afresh.
    if (surfStreakQuestModel)
        progressBarComponent->UpdateAndAnimateProgress(surfStreakQuestModel->CurrentTier(), TierCount());
    else
        progressBarComponent->SetupProgressBar(0, 0);
}

void PrePostLevelPopupsSurfStreakBanner::OpenEventInfoPopup() {
    // Looks the streak up again instead of using the bound one, so the event may have ended since
    // Bind; then nothing opens.
    const auto *streak = FindFirstActiveQuest<SurfStreakQuestModel>();
    const ServiceRef<IPopupService> popups;
    if (!streak || !popups)
        return;
    const auto config = std::make_shared<WinStreakPopupConfig>();
    config->type = CanvasViewType::SURF_STREAK;
    config->ID = streak->Id();
    popups->DisplayImmediate(config);
}

void PrePostLevelPopupsSurfStreakBanner::Describe(TypeDescription<Self> type) {
    type.Base<PrePostLevelPopupsEventBanner>()
        .Fields<&Self::timerBarObject, &Self::timeRemainingText, &Self::progressBarComponent,
                &Self::rewardBoostersComponent, &Self::infoButton, &Self::levelGoalsBanner>()
        .Methods<&Self::OnCharacterAnimComplete, &Self::OpenEventInfoPopup>();
}
DESCRIBED_TYPE(PrePostLevelPopupsSurfStreakBanner, "Tarrowby.PrePostLevelPopupsSurfStreakBanner")

}
