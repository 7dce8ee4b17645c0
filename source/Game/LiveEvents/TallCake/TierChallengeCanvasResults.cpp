/*
 * Turns the outcome of a level into what the player sees: animation triggers, the star meter,
 * gifts, prizes, the reward popup and the offer of another try. The steps read the quest through
 * Run() when they are called and keep no copy of it, so they show its state at that moment.
 * OnHideFail resets the flow before it offers another try, while ShowUnifiedRewards goes on to
 * ShowTryAgain or ExitChallenge once the rewards are dealt with.
 */
#include "Game/LiveEvents/TallCake/TierChallengeCanvasView.h"

#include "Game/LiveEvents/TallCake/TierChallengeCake.h"
#include "Game/LiveEvents/TallCake/TierChallengeQuestModels.h"
#include "Game/Rewards/RewardFormatter.h"
#include "Game/Rewards/RewardKeys.h"
#include "Game/UI/Sprites/ISpriteService.h"
#include "Game/UI/Sprites/ImageExtensions.h"

#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Format.h"
#include "Hostside/Frames/FrameTime.h"

// What the screen of the tier challenge shows after a level.
namespace Tarrowby {

using namespace Norvex;

// Builds the trigger names from the completed tier and its stars: tier 2 with 3 stars sends
// postlevel_tier_2, then postlevel_star_3. In a run that ran out of time both names end in
// _expired, and no badge follows.
void TierChallengeCanvasView::LevelingUp() {
    const TierChallengeQuestModel *run = Run();
    if (!run)
        return;
    const std::string_view ending = ExpirationCase() ? "_expired" : "";
    SetAnimatorTriggerAndUpdate(Format("postlevel_tier_{0}{1}", run->CompletedTier(), ending));
    SetAnimatorTriggerAndUpdate(Format("postlevel_star_{0}{1}", run->CompletedTierStars(), ending));
    const bool hasReachedBonus = run->HasReachedBonusInCompletedTier();
    if (ExpirationCase() || !(hasReachedBonus || run->HasReachedPerfectInCompletedTier()))
        return;
    // If the tier reached both, the bonus badge wins over the perfect one.
    StarPerfectBadge->SetActive(!hasReachedBonus);
    StarBonusBadge->SetActive(hasReachedBonus);
    SetAnimatorTriggerAndUpdate(hasReachedBonus ? "show_bonus" : "show_perfect");
}

// --- The stars ---

static Routine TweenImageFill(Ref<Image> image, float duration, float start, float end) {
    for (float elapsed = 0; image; elapsed += FrameTime::Delta()) {
        // The share is capped at 1 and the time is checked only after the fill is set, so the last
        // frame lands on end. With a duration of 0.5, an elapsed 0.25 gives the halfway fill and
        // 0.6 gives end.
        image->SetFillAmount(Math::Lerp(start, end, std::min(1.0f, elapsed / duration)));
        if (elapsed >= duration)
            co_return;
        co_await NextFrame();
    }
}

// Starts from the fill the meter has now. The casts keep the fraction, so 3 stars of 10 give 0.3,
// and 12 of 10 are held at 1.
void TierChallengeCanvasView::AnimateStar() {
    if (const TierChallengeQuestModel *run = Run())
        Services::Async()->StartRoutine(
            TweenImageFill(StarFiller, 0.5f, StarFiller->FillAmount(),
                           std::min(1.0f, float(run->TotalStars()) / float(run->BonusStarsTreshold1()))));
}

void TierChallengeCanvasView::ResetBonusGift() {
    for (const Ref<SceneObject> &gift : {StarBonusGift, StarPerfectGift, SideBonusGift, SidePerfectGift})
        gift->SetActive(false);
}

void TierChallengeCanvasView::SetBonusGift() {
    const TierChallengeQuestModel *run = Run();
    if (!run)
        return;
    // Before the bonus only StarBonusGift shows. Reaching it swaps in StarPerfectGift and puts
    // SideBonusGift beside it.
    StarBonusGift->SetActive(!run->HasBonus() && !run->HasPerfect());
    StarPerfectGift->SetActive(run->HasBonus());
    SideBonusGift->SetActive(run->HasBonus());
    SidePerfectGift->SetActive(run->HasPerfect());
}

// --- The cake and its prizes ---

void TierChallengeCanvasView::UpdateNextTier() { cake->ShowNextTier(); }
void TierChallengeCanvasView::UpdateCake() { cake->UpdateCake(false); }
void TierChallengeCanvasView::DeactivateCake() { cake->DeActivate(); }

void TierChallengeCanvasView::UpdateRewards() {
    const TierChallengeQuestModel *run = Run();
    if (!run || !run->Config().Has("rewards"))
        return;
    if (const Dictionary prizes = DictionaryAt(run->Config(), "rewards"))
        ShowRewardIcons(*run, prizes);
    for (size_t i = 0; i < rewards.size(); ++i) {
        // With UnlockedLevel at 3, the first two prizes end up activated and the third is marked
        // as next. The second gets ShowNext in one pass and Activate in the following one, so the
        // loop has to run upwards.
        if (run->UnlockedLevel() > int32_t(i) + 1 || run->PreviouslyCompleted()) {
            if (i + 1 < rewards.size())
                rewards[i + 1]->ShowNext();
            rewards[i]->Activate();
        } else if (i == 0 && run->UnlockedLevel() == 1)
            return rewards[0]->ShowNext();
    }
}

void TierChallengeCanvasView::ShowRewardIcons(const TierChallengeQuestModel &run, const Dictionary &prizes) {
    // A negative tier would become a huge size_t, so it is raised to 0 first. The smallest of the
    // three counts keeps the index inside rewards.
    const auto count = std::min({rewards.size(), size_t(prizes.Count()), size_t(std::max(0, run.CurrentTier()))});
    for (size_t i = 0; i < count; ++i) {
        const std::string name = Format("r{0}", i + 1);
        if (!prizes.Has(name))
            continue;
        Image *const icon = rewards[i]->Reward();
        const auto key = Lenient<std::string>(DictionaryAt(prizes, name), "type").value_or("");
        if (const IRewardStrategy *strategy = FindRewardStrategy(key))
            if (const auto load =
                    ServiceRef<ISpriteService>()->TryLoadSprite(strategy->GetAsset(RewardAssetKeys::ICON), true))
                ImageExtensions::SafeSetSpriteFuture(icon, load);
        // Also reached when the type has no strategy or no sprite was found; the icon then appears
        // with the image it already had.
        icon->Host()->SetActive(true);
    }
}

void TierChallengeCanvasView::ShowUnifiedRewards(bool hideGetRewards) {
    if (hideGetRewards)
        SetAnimatorTriggerAndUpdate("hide_getrewards");
    RewardShowOptions options;
    // Whenever hideGetRewards is set, one of these two branches fills onComplete, which the direct
    // call at the end relies on.
    if (IsOptInActive())
        options.onComplete = Delegate(this, &TierChallengeCanvasView::ShowTryAgain);
    else if (hideGetRewards)
        options.onComplete = Delegate(this, &TierChallengeCanvasView::ExitChallenge);
    const ServiceRef<IRewardFlowManager> shown;
    TierChallengeQuestModel *run = Run();
    if (run && shown->HasRewards({run->RewardSource()}))
        shown->ShowPopup({run->RewardSource()}, options);
    else if (hideGetRewards)
        options.onComplete();
}

// --- Another try ---

void TierChallengeCanvasView::OnHideFail() {
    FlowReset();
    SetAnimatorTriggerAndUpdate("hide_fail");
    if (!HasExpired(false))
        ShowTryAgain();
}

// Refreshes the last progress only if the run has expired; otherwise it changes nothing.
bool TierChallengeCanvasView::HasExpired(bool showExpired) {
    if (!IsMainPreviouslyExpired())
        return false;
    Run()->RefreshLastProgress();
    if (showExpired)
        SetAnimatorTriggerAndUpdate("expired");
    return true;
}

void TierChallengeCanvasView::ShowTryAgain() {
    TierChallengeQuestModel *run = Run();
    if (!run || run->PreviouslyExpired())
        return SetAnimatorTriggerAndUpdate("expired");
    run->RefreshLastProgress();
    DeactivateCake();
    ResetBonusGift();
    UpdateRetryButtons();
    SayHowTheLastRunWent(*run);
    SetAnimatorTriggerAndUpdate("show_tryagain");
}

}
