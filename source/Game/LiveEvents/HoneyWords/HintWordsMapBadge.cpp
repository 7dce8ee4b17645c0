/*
 * Turns the state of the word event's model into a map badge: banner colour, pips, timer or call
 * to act, idle animation and sliding notices. UpdateProgress drives it: CheckState reduces the
 * model to one badge state, and the display, the timer and the notices then read that state. Newly
 * gained guesses are held back from the shown count until PlayMapAnimations lets them fly in, and
 * cachedGuesses counts up as they land. While a bonus runs, the badge also follows the second
 * ticker to notice its end.
 */
#include "Game/LiveEvents/HoneyWords/HintWordsQuestModel.h"
#include "Game/Map/Badges/BadgeWithNotices.h"
#include "Game/Map/Badges/StandardBadgeView.h"
#include "Game/Map/Badges/StandardEventModelBadge.h"
#include "Game/Map/Badges/StandardizedBadgeTweens.h"

#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/AnimationClip.h"
#include "Hostside/Animation/ClipPlayer.h"

namespace Tarrowby {

using namespace Norvex;

// The word event's badge on the map. It shows the unused guesses, with a green banner once they are enough for the
// whole word, and the time left for the day's words.
class HintWordsMapBadge final : public WithNotices<StandardEventModelBadge<HintWordsQuestModel>> {
public:
    // Both PendingGuess states mean that guesses are waiting. High means that there are at least
    // as many as there are different hidden letters.
    enum class HintWordBadgeState : int32_t { Start, Progress, PendingGuessLow, PendingGuessHigh, Claim, End };

    static constexpr std::string_view GUESS_NOW_KEY = "bw_guessNow";
    static constexpr std::string_view LAST_CHANCE_KEY = "pb_last_chance";
    static constexpr std::string_view BONUS_LOW_TIME_KEY = "bw_slider_bonuslowtime";
    static constexpr std::string_view BONUS_ENDED_KEY = "bw_slider_bonusend";

    void Deactivate() override;
    void PlayMapAnimations() override;

    static void Describe(TypeDescription<HintWordsMapBadge> type);

protected:
    void UpdateProgress() override;
    void UpdateTimer(int64_t timeLeft) override;
    // Uses the same test as PlayMapAnimations, so time is reserved only if guesses will fly in.
    float GetAnimationTimeInternal() const override { return CanPlayTween() ? 1.7f : 0; }
    int64_t GetEventTimeLeftToBeDisplayed() const override { return TaskTimeLeft(); }

    std::vector<BadgeNotice> Notices() const override;
    StandardBadgeSliderController &Slider() const override { return *sliderController; }

private:
    // Both times are in milliseconds. They are 0 without a model, which also makes BwIsOnLowTime
    // false.
    int64_t TaskTimeLeft() const { return EventModel() ? EventModel()->TaskTimeLeftMs() : 0; }
    int64_t TaskTotalTime() const { return EventModel() ? EventModel()->TaskTotalTimeMs() : 0; }
    bool BwIsOnLowTime() const {
        return TaskTimeLeft() >= 1 && BaseStandardizedQuestModel::IsOnLowTime(TaskTimeLeft(), TaskTotalTime());
    }
    void CheckState();
    void SetUI();
    void ShowPendingGuesses(bool isClaim);
    void CheckBonus();
    // How many newly gained guesses fly into the badge; 0 if none can fly in now.
    int32_t CanPlayTween() const;
    // Starts from the reduced count that ShowPendingGuesses has set. With 5 guesses of which 2 are
    // new, the pip goes from 3 to 4 and then to 5.
    void OnFlyOffComplete() { view->SetRewardPipCount(++cachedGuesses); }
    void OnLastFlyOffComplete();

    Ref<StandardBadgeView> view;
    Ref<StandardBadgeSliderController> sliderController;
    Ref<Image> bottomBanner;
    // Red is for guesses that are waiting, green for a reward to claim.
    Ref<Sprite> redPipBacking, greenPipBacking;
    Color bannerGreenColor, bannerPurpleColor, lowTimeColor, bonusBorderColor;
    Ref<ClipPlayer> badgeAnimation;
    Ref<AnimationClip> defaultIdleAnimationClip, progressAnimationClip, progressUrgentAnimationClip;
    Ref<StandardizedBadgeTweenController> tweenController;
    Ref<Sprite> tweenSprite;
    Ref<SceneObject> bonusUI;

    // Set only by CheckState. It keeps its former value if the model reports a state that the
    // switch there doesn't list.
    HintWordBadgeState currentBadgeState = HintWordBadgeState::Start;
    // The number that is shown while further guesses still fly in.
    int32_t cachedGuesses = 0;
};

void HintWordsMapBadge::Deactivate() {
    sliderController->Cleanup();
    StandardEventModelBadge::Deactivate();
}

// --- Display ---

void HintWordsMapBadge::UpdateProgress() {
    // CheckState and SetUI use the model without a test of their own and rely on this one.
    if (!EventModel())
        return;
    // Done before SetUI sets cachedGuesses anew, since a flight that is still under way raises the
    // same counter.
    tweenController->ResetTween();
    // Keeps the badge, since the next day's words may have come while it was about to disappear.
    StopDelayedDeactivationRoutine();
    // This order is needed: SetUI reads the state that CheckState sets, and so does CanPlayTween,
    // on which the shown count depends.
    CheckState();
    SetUI();
    if (EventModel()->IsTaskTerminated())
        DeactivateBadgeGracefully();
}

void HintWordsMapBadge::CheckState() {
    using enum HintWordBadgeState;
    const HintWordsQuestModel &words = *EventModel();
    const RoundInfo *const round = words.CurrentRoundInfo();
    // The number of different letters that are still hidden. A letter that occurs twice takes only one guess.
    const auto hidden = round ? int32_t(round->FindControl->MissingLettersToFind.size()) : 0;
    switch (words.CurrentState()) {
    case PlayerFacingStates::START:
        currentBadgeState = Start;
        break;
    case PlayerFacingStates::PROGRESS:
        // With 3 different letters hidden, 0 guesses give Progress, 1 or 2 give PendingGuessLow,
        // and 3 or more give PendingGuessHigh. Without a round 'hidden' is 0, so a single guess
        // already gives PendingGuessHigh.
        currentBadgeState = words.TryAmount() < 1        ? Progress
                            : words.TryAmount() < hidden ? PendingGuessLow
                                                         : PendingGuessHigh;
        break;
    case PlayerFacingStates::CLAIM:
        currentBadgeState = Claim;
        break;
    case PlayerFacingStates::END:
        currentBadgeState = End;
        break;
    default:
        break;
    }
}

void HintWordsMapBadge::SetUI() {
    using enum HintWordBadgeState;
    const bool hasBonus = EventModel()->BonusActivated();
    // Set in both directions, since the badge can outlive a bonus. CheckBonus hides the marker if
    // the bonus ends between two refreshes.
    bonusUI->SetActive(hasBonus);
    view->SetBottomContainerBorderColor(hasBonus ? bonusBorderColor : Color::White);
    if (hasBonus)
        SecondTicker::Follow({this, &HintWordsMapBadge::CheckBonus});

    const bool isReady = currentBadgeState == PendingGuessHigh || currentBadgeState == Claim;
    const Color &color = isReady ? bannerGreenColor : bannerPurpleColor;
    // Low time overrides green and purple alike, except in the End state.
    bottomBanner->SetColor(currentBadgeState != End && BwIsOnLowTime() ? lowTimeColor : color);
    // The two pips exclude each other: Start has the plain one, waiting guesses and Claim have the
    // one with a number, and Progress and End have neither.
    view->SetLayout(
        {.HasPip = currentBadgeState == Start, .HasRewardPip = currentBadgeState == PendingGuessLow || isReady});
    if (currentBadgeState == PendingGuessLow || isReady)
        ShowPendingGuesses(currentBadgeState == Claim);
    if (currentBadgeState == Start)
        EventModel()->DisplayedBadgeOnStartStateOnce();
    // The call to act and the timer share one text. The periodic update must therefore stop first,
    // or it would write the time over the call. In the other case the time is set at once, without
    // waiting for the first update.
    if (isReady) {
        RemoveUpdateQuestBadgeTimer();
        view->SetBottomContainerText(
            Services::Translation()->Translate(currentBadgeState == Claim ? CLAIM_KEY : OPEN_KEY));
    } else {
        AddUpdateQuestBadgeTimer();
        UpdateTimer(TaskTimeLeft());
    }
    badgeAnimation->Play((currentBadgeState == PendingGuessLow    ? progressAnimationClip
                          : currentBadgeState == PendingGuessHigh ? progressUrgentAnimationClip
                                                                  : defaultIdleAnimationClip)
                             ->Name());
}

void HintWordsMapBadge::ShowPendingGuesses(bool isClaim) {
    view->SetRewardPipSprite((isClaim ? greenPipBacking : redPipBacking).Get());
    // Shows only guesses that have already flown in. With 5 guesses, 3 of them animated before,
    // CanPlayTween gives 2 and the pip starts at 3. For a claim it gives 0, so the full number
    // appears.
    cachedGuesses = EventModel()->TryAmount() - CanPlayTween();
    view->SetRewardPipCount(cachedGuesses, 99);
}

void HintWordsMapBadge::UpdateTimer(int64_t timeLeft) {
    // SetUI colours the banner only on a refresh. This catches the time becoming low between two
    // refreshes.
    if (timeLeft > 0 && BwIsOnLowTime() && currentBadgeState != HintWordBadgeState::End)
        bottomBanner->SetColor(lowTimeColor);
    view->SetBottomContainerText(GetTimerText(timeLeft));
}

void HintWordsMapBadge::CheckBonus() {
    // An inactive badge stays on the ticker and looks again later. Once the bonus is over it
    // leaves, and the next SetUI with a bonus joins again.
    if (!IsActiveAndEnabled() || (EventModel() && EventModel()->BonusActivated()))
        return;
    bonusUI->SetActive(false);
    SecondTicker::Leave({this, &HintWordsMapBadge::CheckBonus});
}

// --- Animation of new guesses ---

int32_t HintWordsMapBadge::CanPlayTween() const {
    const HintWordsQuestModel *const words = EventModel();
    const bool canGain = words && words->TryAmount() >= 1 && currentBadgeState != HintWordBadgeState::Claim &&
                         currentBadgeState != HintWordBadgeState::End;
    // The amount can be lower than the one last animated, for example 2 after 4. The limit of 0
    // keeps that from counting as a gain.
    return canGain ? std::max(0, words->TryAmount() - words->LastAnimatedTryAmount()) : 0;
}

void HintWordsMapBadge::PlayMapAnimations() {
    const int32_t gain = CanPlayTween();
    if (!gain)
        return;
    tweenController->TweenFlyOffs(gain, Action(this, &HintWordsMapBadge::OnFlyOffComplete),
                                  Action(this, &HintWordsMapBadge::OnLastFlyOffComplete), tweenSprite.Get());
    // Recorded when the flight starts, not when it ends. CanPlayTween is 0 from here on, so a
    // refresh in the meantime shows the full number and the same guesses don't fly in twice.
    EventModel()->SetLastAnimatedTryAmount(EventModel()->TryAmount());
}

void HintWordsMapBadge::OnLastFlyOffComplete() {
    // Takes the number from the model again, so the count ends right even if it changed during the
    // flight. The model may be gone by then.
    if (EventModel())
        view->SetRewardPipCount(cachedGuesses = EventModel()->TryAmount());
}

// --- Notices ---

std::vector<BadgeNotice> HintWordsMapBadge::Notices() const {
    using enum BadgeSliderSkin::Id;
    HintWordsQuestModel *const words = EventModel();
    if (!words)
        return {};
    const RoundInfo *const round = words->CurrentRoundInfo();
    const bool isHigh = currentBadgeState == HintWordBadgeState::PendingGuessHigh;
    const bool isLow = currentBadgeState == HintWordBadgeState::PendingGuessLow;
    // All notices are listed on each call, and the fourth value says whether one is due. The hint
    // and the word with underscores belong together: both are due while the guesses are too few
    // for the word. The two bonus notices carry an action that tells the model not to offer them
    // again.
    return {{"hintwordsLastChance", LAST_CHANCE_KEY, RED, words->HasLastChance()},
            {"hintwordsGuessNow", GUESS_NOW_KEY, GREEN, isHigh},
            {"hintwordsHint", round ? std::string_view(round->WordHintLocalizationKey) : "", PURPLE, isLow},
            {"hintwordsHangman", "", PURPLE, isLow, {}, round ? round->WordWithUnderscores() : ""},
            {"hintwordsBonusEnded", BONUS_ENDED_KEY, PURPLE, words->CanShowBonusEndedSlider(),
             Action(words, [words] { words->SetCanShowBonusEndedSlider(false); })},
            {"hintwordsBonusLowTime", BONUS_LOW_TIME_KEY, PURPLE, words->CanShowBonusTimeLowSlider(),
             Action(words, [words] { words->SetCanShowBonusTimeLowSlider(false); })}};
}

void HintWordsMapBadge::Describe(TypeDescription<HintWordsMapBadge> type) {
    using Self = HintWordsMapBadge;
    // Lists what is set from outside. currentBadgeState and cachedGuesses are worked out on each
    // refresh and stay out.
    type.Base<StandardEventModelBadge>()
        .Fields<&Self::view, &Self::sliderController, &Self::bottomBanner, &Self::redPipBacking, &Self::greenPipBacking,
                &Self::bannerGreenColor, &Self::bannerPurpleColor, &Self::lowTimeColor, &Self::bonusBorderColor,
                &Self::badgeAnimation, &Self::defaultIdleAnimationClip, &Self::progressAnimationClip,
                &Self::progressUrgentAnimationClip, &Self::tweenController, &Self::tweenSprite, &Self::bonusUI>();
}
DESCRIBED_TYPE(HintWordsMapBadge, "Tarrowby.HintWordsMapBadge")

}
