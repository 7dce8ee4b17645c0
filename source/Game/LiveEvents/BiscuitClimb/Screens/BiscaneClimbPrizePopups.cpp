/*
 * Runs the two popups that follow a won tier, and the flight of the prizes. In the claim popup, a
 * tap claims the rewards in the model first. The reward items then fly to their targets one after
 * another, the golden key follows if keys are enabled, and the last callback closes the popup. The
 * end popup picks one of four endings from the previously won tier and the state of the champions'
 * climb, and may follow a ticker to count down to its start. Closing has to stop running tweens,
 * routines and ticker calls, because they act on the popup's objects.
 */
#include "Game/LiveEvents/BiscuitClimb/Screens/BiscaneClimbPrizePopups.h"

#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

// --- Flying prizes ---

void BiscaneClimbRewardTween::OnCreated() {
    // The key's resting place and size are noted before any flight changes them, so that
    // ResetReward can put it back.
    keyPosition = keyTransform->LocalPosition();
    keyScale = keyTransform->LocalScale();
}

// Undoes what an earlier flight left behind, so that the same objects can be used again. The items
// get their size and opacity back here, while their places are left to the layout, which
// RewardsFly had switched off.
void BiscaneClimbRewardTween::ResetReward(const Items &items) {
    horizontalLayout->SetEnabled(true);
    for (const Ref<RewardItem> &item : items) {
        item->GetTransform()->SetLocalScale(Vector3::One);
        if (item->CanvasGroup())
            item->CanvasGroup()->SetAlpha(1);
    }
    keyTransform->SetLocalPosition(keyPosition);
    keyTransform->SetLocalScale(keyScale);
    for (const Objects *objects : {&objectsToHide, &keyObjectsToHide})
        for (const Ref<CanvasGroup> &object : *objects)
            object->SetAlpha(1);
    // These start out invisible, since StartGoldenKeyTween fades them in when the key reaches the
    // centre.
    for (const Ref<CanvasGroup> &object : keyObjectsToShow)
        object->SetAlpha(0);
}

void BiscaneClimbRewardTween::StartRewardsTween(const Items &items, const Action &onComplete) {
    Items shown;
    // Items that ShowClimbRewards has hidden are left out, so they cost no delay and cannot be the
    // last item, which carries the callback.
    std::ranges::copy_if(items, std::back_inserter(shown),
                         [](const Ref<RewardItem> &item) { return item->Host()->IsActiveSelf(); });
    // RewardsFly calls back from its last flight, so with no flights the callback would never come
    // and the popup would stay open.
    if (shown.empty())
        return onComplete();
    // The routine is kept so that Cleanup can stop it between two flights.
    flying = StartRoutine(RewardsFly(std::move(shown), onComplete));
}

// Coins and the two kinds of lives have targets of their own, and every other key goes to the
// generic one.
const Ref<Transform> &BiscaneClimbRewardTween::TargetOf(const RewardItem &item) const {
    const std::string key = item.Key();
    if (key == "Coins")
        return coinRewardTarget;
    return key == "Hearts" || key == "UnlimitedLives" ? heartRewardTarget : genericRewardTarget;
}

// Each tween is linked to the object it fades, which is how Cleanup can end it through KillTweens
// on that host.
void BiscaneClimbRewardTween::Fade(const Objects &objects, float alpha) {
    constexpr float duration = 0.3f;
    for (const Ref<CanvasGroup> &object : objects)
        TweenSequence().Append(TweenStep::Change(object.Get(), "alpha", alpha, duration)).LinkTo(object->Host());
}

// The list and the callback are taken by value because the routine outlives the call that starts
// it. References could dangle after the first wait.
Routine BiscaneClimbRewardTween::RewardsFly(Items items, Action onComplete) {
    // An active layout could move the items back to their places in the row while they fly.
    horizontalLayout->SetEnabled(false);
    for (size_t i = 0; i < items.size(); ++i) {
        // The wait comes before each item, the first included, and does not wait for the flight
        // before it. With the default values three items start at about 0.3, 0.6 and 0.9 seconds,
        // so their flights overlap.
        co_await WaitForSeconds(rewardTweenDelay);
        RewardItem &item = *items[i];
        const Ref<Transform> target = TargetOf(item);
        Fade(objectsToHide, 0);
        TweenSequence flight;
        flight.LinkTo(item.Host())
            .Append(
                TweenStep::Move(item.GetTransform(), target->Position(), rewardTweenDuration).SetEase(EaseKind::InBack))
            .Join(TweenStep::Scale(item.GetTransform(), target->LocalScale(), rewardTweenDuration));
        // An item without a canvas group cannot fade, so it waits for the same 0.3 seconds. This
        // keeps all flights equally long, which the callback below relies on.
        if (item.CanvasGroup())
            flight.Append(TweenStep::Change(item.CanvasGroup(), "alpha", 0, 0.3f));
        else
            flight.AppendInterval(0.3f);
        // The last item starts last and flies as long as the others, so its end is the end of them
        // all. With three items and the default values that is about 2.2 seconds after the start.
        if (i + 1 == items.size())
            flight.OnComplete(onComplete);
    }
}

// Moves the key to the centre, plays the effects there, pauses, and moves it on to its goal. With
// the default values it reaches the centre at 1 second, leaves at 2 and arrives at 3, and then
// onComplete is called.
void BiscaneClimbRewardTween::StartGoldenKeyTween(const Action &onComplete) {
    // RewardsFly has not switched the layout off if there were no active items, so it is done here
    // as well.
    horizontalLayout->SetEnabled(false);
    Fade(keyObjectsToHide, 0);
    Transform *key = keyTransform.Get();
    const auto showEffects = [this] {
        Fade(keyObjectsToShow, 1);
        for (const Ref<ParticleSystem> &particles : particlesToPlay)
            particles->Play();
    };
    TweenSequence()
        .LinkTo(key->Host())
        .Append(TweenStep::Move(key, centerRewardTarget->Position(), keyTweenDuration).SetEase(EaseKind::InBack))
        .Join(TweenStep::Scale(key, centerRewardTarget->LocalScale(), rewardTweenDuration))
        .InsertCallback(keyTweenDuration, {this, showEffects})
        .AppendInterval(keyGoalTweenDelay)
        .Append(TweenStep::Move(key, keyGoalTarget->Position(), keyTweenDuration).SetEase(EaseKind::InBack))
        .Join(TweenStep::Scale(key, keyGoalTarget->LocalScale(), keyTweenDuration).SetEase(EaseKind::InBack))
        .OnComplete(onComplete);
}

// The routine is stopped first, so that it starts no new flight while the tweens are being ended.
// The tweens of the reward items are not touched here, as the popup's Close ends those.
void BiscaneClimbRewardTween::Cleanup() {
    flying.Stop();
    for (const Objects *objects : {&objectsToHide, &keyObjectsToShow})
        for (const Ref<CanvasGroup> &object : *objects)
            KillTweens(object->Host());
    KillTweens(keyTransform->Host());
    for (const Ref<ParticleSystem> &particles : particlesToPlay)
        particles->Stop();
}

// The key's resting pose and the running routine are left out, because they are set at run time.
void BiscaneClimbRewardTween::Describe(TypeDescription<BiscaneClimbRewardTween> type) {
    using Self = BiscaneClimbRewardTween;
    type.Base<Component>()
        .Fields<&Self::horizontalLayout, &Self::genericRewardTarget, &Self::coinRewardTarget, &Self::heartRewardTarget,
                &Self::centerRewardTarget, &Self::keyGoalTarget, &Self::objectsToHide, &Self::keyTransform,
                &Self::keyObjectsToHide, &Self::keyObjectsToShow, &Self::particlesToPlay, &Self::rewardTweenDuration,
                &Self::rewardTweenDelay, &Self::keyTweenDuration, &Self::keyGoalTweenDelay>();
}
DESCRIBED_TYPE(BiscaneClimbRewardTween, "Tarrowby.BiscaneClimbRewardTween")

// --- The player's share ---

bool BiscaneClimbClaimRewardsPopup::Setup() {
    // The base class also succeeds without a current tier, but here the goal, the rewards and the
    // rivals all come from it.
    if (!BiscaneClimbPopup::Setup() || !tier)
        return false;
    // The answer is kept so that OnRewardsHaveFlown decides by the same value that showed or hid
    // the key, even if the model changes after the claim.
    cachedGoldenKeysEnabled = climb->GoldenKeysEnabled();
    const int32_t goal = tier->WinStreakGoal();
    ShowClimbRewards(rewardItems, tier->GetRewardSplit(goal));
    goldenKeyRewardObj->SetActive(cachedGoldenKeysEnabled);
    biscaneClimbRewardTween->ResetReward(rewardItems);
    mainBiscaneClimbPlayerToken->InitializeMainPlayerToken();
    shareTextLabel->SetText(
        Services::Translation()->Translate("bclimb_rewardShare", tier->GetNumCompetitorsCompeting(goal, false)));
    SetupParts();
    // This also arms OnTapToClaim, which uses the button's state to tell whether the share has
    // been claimed.
    tapToClaimButton->SetInteractable(true);
    return true;
}

void BiscaneClimbClaimRewardsPopup::OnShowComplete() {
    BiscaneClimbPopup::OnShowComplete();
    // Shows the rivals, unless the player has already tapped to claim his share.
    if (tier && tapToClaimButton->IsInteractable())
        biscaneClimbPlayerTokensBuilder->SpawnTokens(*tier, tier->WinStreakGoal());
}

void BiscaneClimbClaimRewardsPopup::OnTapToClaim() {
    // The back key comes here without passing through the button, so the button's state must be
    // checked in code. It keeps a second tap from claiming or starting the flights again.
    if (!tapToClaimButton->IsInteractable() || !IsOpen())
        return;
    tapToClaimButton->SetInteractable(false);
    // The claim is made before the animation, so it does not depend on the flights reaching their
    // end.
    if (tier)
        tier->ClaimRewards();
    biscaneClimbRewardTween->StartRewardsTween(rewardItems,
                                               Delegate(this, &BiscaneClimbClaimRewardsPopup::OnRewardsHaveFlown));
}

// Reached from the last reward's flight, or straight from the tap if no item was active. With keys
// enabled, closing waits for the key's flight too.
void BiscaneClimbClaimRewardsPopup::OnRewardsHaveFlown() {
    if (cachedGoldenKeysEnabled)
        biscaneClimbRewardTween->StartGoldenKeyTween({this, [this] { Close(); }});
    else
        Close();
}

void BiscaneClimbClaimRewardsPopup::Close() {
    BiscaneClimbPopup::Close();
    for (const Ref<RewardItem> &item : rewardItems) {
        // The flights are linked to the items' hosts, so they are ended here before the items are
        // hidden.
        KillTweens(item->Host());
        item->Host()->SetActive(false);
    }
    biscaneClimbRewardTween->Cleanup();
    // Once the models are dropped, a late OnShowComplete or tap finds no tier, which is why both
    // check for it.
    climb = nullptr;
    tier = nullptr;
}

void BiscaneClimbClaimRewardsPopup::OnHideComplete() {
    // The rivals' tokens are removed only when the popup has finished hiding, so they do not
    // vanish while it is still on screen.
    biscaneClimbPlayerTokensBuilder->Cleanup();
    BiscaneClimbPopup::OnHideComplete();
}

void BiscaneClimbClaimRewardsPopup::Describe(TypeDescription<BiscaneClimbClaimRewardsPopup> type) {
    using Self = BiscaneClimbClaimRewardsPopup;
    type.Base<BiscaneClimbPopup>()
        .Fields<&Self::rewardItems, &Self::goldenKeyRewardObj, &Self::shareTextLabel,
                &Self::biscaneClimbPlayerTokensBuilder, &Self::mainBiscaneClimbPlayerToken,
                &Self::biscaneClimbRewardTween, &Self::tapToClaimButton>()
        .Method<&Self::OnTapToClaim>("OnTapToClaim");
}
DESCRIBED_TYPE(BiscaneClimbClaimRewardsPopup, "Tarrowby.BiscaneClimbClaimRewardsPopup")

// --- End popup ---

bool BiscaneClimbEndPopup::Setup() {
    if (!BiscaneClimbPopup::Setup())
        return false;
    // The ending depends on the tier that was won, which need not be the current one. Without a
    // won tier there is nothing to tell, and Setup fails.
    const IBiscaneClimbSubQuestModel *wonTier = climb->TryGetPreviouslyWonSubQuestModel();
    if (!wonTier)
        return false;
    // This text stays unless the ending with the unlocked champions' climb replaces it with a
    // countdown.
    timerLabel->SetText(Services::Translation()->Translate("timerDoneES"));
    // Each ending switches on only its own object, so all three are switched off first.
    for (const Ref<SceneObject> &ending : {continueClimbingObj, seasonEndNotEnoughKeysObj, championClimbWonObj})
        ending->SetActive(false);
    continueClimbingAnimator->SetEnabled(false);
    championStickerObj->SetActive(true);
    continueClimbingGateObj->SetActive(climb->GoldenKeysEnabled());

    // The order matters. A won champions' climb ends everything, whatever comes next. Otherwise
    // the regular tiers go on until the champions' climb is next, and only then does it count
    // whether the player has unlocked it.
    if (wonTier->SubQuestModelType() == BiscaneClimbSubQuestType::Champion)
        ShowChampionsDone();
    else if (!climb->ChampionClimbTimeIsNext())
        ShowNextTier(*wonTier);
    else if (climb->ChampionTierCurrencyUnlocked())
        ShowChampionsUnlocked();
    else
        ShowChampionsLocked();
    SetupParts();
    return true;
}

void BiscaneClimbEndPopup::ShowTexts(std::string_view titleKey, std::string_view messageKey) {
    const auto texts = Services::Translation();
    titleLabel->SetText(texts->Translate(titleKey));
    mainMessageLabel->SetText(texts->Translate(messageKey));
}

// Shared by the endings in which the climb goes on. The two parents exclude each other, and the
// clip that plays belongs to the one that is shown.
void BiscaneClimbEndPopup::ContinueClimbing(bool withChampions) {
    continueClimbingObj->SetActive(true);
    continueClimbingAnimator->SetEnabled(true);
    tiersParentObj->SetActive(!withChampions);
    championParentObj->SetActive(withChampions);
    PlayClimbClip(withChampions ? tier4Animation : tier3Animation,
                  withChampions ? biscanesBouncing4 : biscanesBouncing3);
}

void BiscaneClimbEndPopup::ShowChampionsDone() {
    championClimbWonObj->SetActive(true);
    champWonBackgroundSet->SetupAsTier(champWonBackgroundSet->GetChampTierIndex());
    championStickerObj->SetActive(false);
    ShowTexts("bclimb_tier4Title", "bclimb_bookendCCdone");
}

void BiscaneClimbEndPopup::ShowNextTier(const IBiscaneClimbSubQuestModel &wonTier) {
    ContinueClimbing(false);
    const bool hasTime = wonTier.OptInEndWonVal() < wonTier.EndTimeMs();
    // The lack of time is tested first, so it decides the message even when the won tier is the
    // highest one. Only with time left does the highest tier get a message different from the
    // others.
    ShowTexts("bclimb_regTitle", !hasTime                       ? "bclimb_bookendNo4Downtime"
                                 : wonTier.OptInTierIsMaxTier() ? "bclimb_bookend3"
                                                                : "bclimb_bookend12");
}

void BiscaneClimbEndPopup::ShowChampionsUnlocked() {
    ContinueClimbing(true);
    continueClimbingBackgroundSet->SetupAsTier(continueClimbingBackgroundSet->GetChampTierIndex());
    ShowTexts("bclimb_tier4Title", "bclimb_bookendCCin");
    championSubQuestModel = climb->TryGetSubQuestModelOfType(BiscaneClimbSubQuestType::Champion);
    // Without a champions' model there is no start to count down to, so the ticker is not followed
    // and the timer keeps the text from Setup.
    if (championSubQuestModel)
        SecondTicker::Follow({this, &BiscaneClimbEndPopup::OnChampIsNextSecond});
}

void BiscaneClimbEndPopup::ShowChampionsLocked() {
    seasonEndNotEnoughKeysObj->SetActive(true);
    notEnoughKeysBackgroundSet->SetupAsTier(notEnoughKeysBackgroundSet->GetChampTierIndex());
    PlayClimbClip(lockRulo, lockRuloClip);
    ShowTexts("bclimb_tier4Title", "bclimb_bookendCCfail");
}

void BiscaneClimbEndPopup::OnChampIsNextSecond() {
    if (!championSubQuestModel)
        return;
    // Worked out anew from the clock on each call, so a late or missed tick does not add up to an
    // error. With 90,000,000 ms left the label shows the text for a single day, and from 0 on it
    // shows the text for the next tier.
    const int64_t left = championSubQuestModel->StartTimeMs() - DateTimeUtil::GetUnixTimeInMilliseconds();
    timerLabel->SetText(left < 1 ? Services::Translation()->Translate("bclimb_nextTierTab")
                                 : ChampionClimbCountdown(left));
}

void BiscaneClimbEndPopup::Close() {
    BiscaneClimbPopup::Close();
    continueClimbingAnimator->SetEnabled(false);
    // Done for every ending, though only one follows the ticker. The delegate must name the same
    // object and method as the one given to Follow.
    SecondTicker::Leave({this, &BiscaneClimbEndPopup::OnChampIsNextSecond});
}

void BiscaneClimbEndPopup::Describe(TypeDescription<BiscaneClimbEndPopup> type) {
    using Self = BiscaneClimbEndPopup;
    type.Base<BiscaneClimbPopup>()
        .Fields<&Self::titleLabel, &Self::timerLabel, &Self::mainMessageLabel, &Self::seasonEndNotEnoughKeysObj,
                &Self::notEnoughKeysBackgroundSet, &Self::lockRulo, &Self::lockRuloClip, &Self::continueClimbingObj,
                &Self::continueClimbingBackgroundSet, &Self::continueClimbingAnimator, &Self::continueClimbingGateObj,
                &Self::championClimbWonObj, &Self::champWonBackgroundSet, &Self::championStickerObj,
                &Self::tiersParentObj, &Self::tier3Animation, &Self::biscanesBouncing3, &Self::championParentObj,
                &Self::tier4Animation, &Self::biscanesBouncing4>();
}
DESCRIBED_TYPE(BiscaneClimbEndPopup, "Tarrowby.BiscaneClimbEndPopup")

}
