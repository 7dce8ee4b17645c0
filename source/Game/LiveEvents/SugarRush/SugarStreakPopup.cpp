/*
 * Shows a streak in two stages that share displayedTier and the fill of the progress bar.
 * Initialize() sets both, going one win back if the configuration asks for an animation. Once the
 * popup is fully shown, OnShowComplete() starts AnimateProgress(), which fills the bar up to the
 * real win count, ticks a newly reached tier and plays a clip. The timer follows the second ticker
 * from then until the popup is hidden, when the routine is stopped as well.
 */
#include "Game/EventKit/Popups/EventPopup.h"
#include "Game/Levels/SpriteDictionaries.h"
#include "Game/LiveEvents/SugarRush/ISugarStreakPopup.h"
#include "Game/LiveEvents/WinStreak/IWinStreakEventModel.h"
#include "Game/LiveEvents/WinStreak/WinStreakPopupConfigs.h"

#include "Engine/Services/SecondTicker.h"
#include "Engine/UI/Controls/FillImages.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

// The ladder of a streak, and its mascot, who grows with each tier. After a win the popup first shows the old progress,
// then animates what the win has brought.
class SugarStreakPopup final : public BaseEventPopup<WinStreakPopupConfig>, public ISugarStreakPopup {
    using Self = SugarStreakPopup;

public:
    struct RewardsMarker {
        Ref<Image> CheckMark;
        std::vector<Ref<Image>> RewardImages;

        static void Describe(TypeDescription<RewardsMarker> type) {
            type.Fields<&RewardsMarker::CheckMark, &RewardsMarker::RewardImages>();
        }
    };

    // Shows the mascot of this tier; 0 is the mascot without a tier. Ignores unknown tiers.
    void SetTierSprite(int32_t tier) override {
        if (tier >= 0 && tier < std::ssize(mascotSprites))
            mascot->SetSprite(mascotSprites[size_t(tier)].Get());
    }

    void OnShowComplete() override;
    void OnHideComplete() override;

    static void Describe(TypeDescription<Self> type);

protected:
    void Initialize() override;

private:
    // Gives 0 for a streak without a maximum, which avoids a division by zero, and stops at a full
    // bar: 3 of 10 wins give 0.3, 12 of 10 give 1. Callers raise negative wins to 0 themselves.
    float Filled(int32_t wins) const {
        return streak->MaxWinCount() > 0 ? std::min(float(wins) / float(streak->MaxWinCount()), 1.f) : 0;
    }
    std::string Description(int32_t tier, int32_t wins) const;
    void ShowMarker(int32_t tier) const;
    void RefreshTimer();
    Routine AnimateProgress();
    void PlayClip(int32_t index) const;

    Ref<FilledSlicedImage> progressBar;
    // One for each tier, from the first tier on.
    std::vector<RewardsMarker> rewardsMarkers;
    Ref<Image> mascot;
    Ref<Label> timer;
    Ref<Label> description;
    // The texts for when there is no next tier, when one win is left to it, and when more are left.
    std::vector<std::string> descriptionKeys;
    std::vector<Ref<Sprite>> mascotSprites;
    // The clips for reaching tiers 1 to 3, then those for a win that stays on tier 1, on tier 2 and so on.
    std::vector<Ref<AnimationClip>> tierAnimations;
    Ref<ClipPlayer> animationComponent;
    Ref<BoosterSpriteDictionary> boosterSpriteDictionary;

    Ref<IWinStreakEventModel> streak;
    // The tier on screen. It may lag behind the streak's CurrentTier() until AnimateProgress()
    // catches up.
    int32_t displayedTier = 0;
    Routine progress;
};

void SugarStreakPopup::Initialize() {
    streak = dynamic_cast<IWinStreakEventModel *>(Model());
    if (!streak)
        return;
    int32_t wins = streak->WinCount();
    const auto tiers = int32_t(streak->Tiers().Count());
    displayedTier = streak->CurrentTier();
    // Comes before the step back below, so the text already speaks of the real tier and wins while
    // the bar and the mascot still show the old ones.
    description->SetText(Description(displayedTier, wins));
    if (Config().ShowProgressAnimation) {
        // A win count that exactly meets a tier's requirement means that the last win reached this
        // tier, so the one below is shown first. If tier 2 needs 3 wins and the player has 3, the
        // popup opens on tier 1 with the bar at 2 wins.
        for (int32_t tier = 1; tier <= tiers; ++tier)
            if (wins == streak->GetRequiredWinsForTier(tier))
                displayedTier = tier - 1;
        --wins;
    }
    SetTierSprite(displayedTier);
    progressBar->SetFillAmount(Filled(std::max(wins, 0)));
    // Needs the final displayedTier, since ShowMarker() ticks the tiers up to it.
    for (int32_t tier = 1; tier <= std::ssize(rewardsMarkers); ++tier)
        ShowMarker(tier);
    RefreshTimer();
}

// Tier 0 takes the first text too, as the last tier does. Otherwise, if the next tier needs 5 wins
// and the player has 3, the third text is filled in with 2.
std::string SugarStreakPopup::Description(int32_t tier, int32_t wins) const {
    const auto texts = Services::Translation();
    if (tier < 1 || tier >= int32_t(streak->Tiers().Count()))
        return texts->Translate(descriptionKeys[0]);
    const int32_t missing = streak->GetRequiredWinsForTier(tier + 1) - wins;
    return missing == 1 ? texts->Translate(descriptionKeys[1]) : texts->Translate(descriptionKeys[2], missing);
}

// Tiers count from 1, the markers from 0. Images without a booster are hidden: with three images
// and two boosters, the third goes.
void SugarStreakPopup::ShowMarker(int32_t tier) const {
    const RewardsMarker &marker = rewardsMarkers[size_t(tier - 1)];
    marker.CheckMark->Host()->SetActive(tier <= displayedTier);
    const std::vector<std::string> boosters = streak->GetBoostersForTier(tier);
    for (size_t i = 0; i < marker.RewardImages.size(); ++i) {
        Image &image = *marker.RewardImages[i];
        image.Host()->SetActive(i < boosters.size());
        if (i >= boosters.size())
            continue;
        const BoosterSpritePair *sprites = boosterSpriteDictionary->TryGetValue(boosters[i]);
        // A booster missing from the dictionary clears the image, which would otherwise keep its
        // former sprite.
        image.SetSprite(sprites ? sprites->Sprite() : nullptr);
    }
}

void SugarStreakPopup::RefreshTimer() {
    if (streak)
        timer->SetText(TimeFormat::MillisecondsToHumanReadable(streak->TimeLeft(), TimePrecision::Days));
}

void SugarStreakPopup::OnShowComplete() {
    BasePopup::OnShowComplete();
    // Ends a routine from an earlier showing, so that two never move the bar at once.
    progress.Stop();
    if (streak)
        progress = StartRoutine(AnimateProgress());
    SecondTicker::Follow({this, &Self::RefreshTimer});
}
void SugarStreakPopup::OnHideComplete() {
    progress.Stop();
    SecondTicker::Leave({this, &Self::RefreshTimer});
    BasePopup::OnHideComplete();
}

// Takes about a second.
Routine SugarStreakPopup::AnimateProgress() {
    const float target = Filled(std::max(streak->WinCount(), 0));
    // Fixed before the loop, so the bar moves at an even speed and covers the whole gap in one
    // second: from 0.2 to 0.3 it gains 0.1 per second. The min below keeps a long frame from
    // overshooting.
    const float rate = target - progressBar->FillAmount();
    const bool moves = rate > 0;
    while (progressBar->FillAmount() < target) {
        progressBar->SetFillAmount(std::min(progressBar->FillAmount() + rate * FrameTime::Delta(), target));
        co_await NextFrame();
    }
    // The streak may have ended during the animation.
    if (!streak)
        co_return;
    if (const int32_t tier = streak->CurrentTier(); displayedTier < tier) {
        displayedTier = tier;
        // There may be fewer markers than tiers.
        if (tier <= std::ssize(rewardsMarkers))
            rewardsMarkers[size_t(tier - 1)].CheckMark->Host()->SetActive(true);
        // Reaching tier 2 plays clip 1, while a win that stays on tier 2 plays clip 4, behind the
        // three clips for new tiers.
        PlayClip(displayedTier - 1);
    } else if (moves)
        PlayClip(displayedTier + 2);
}

// An index without a clip leaves the current animation running, because the check comes before
// Stop().
void SugarStreakPopup::PlayClip(int32_t index) const {
    if (index < 0 || index >= std::ssize(tierAnimations))
        return;
    animationComponent->Stop();
    animationComponent->Play(tierAnimations[size_t(index)]->Name());
}

void SugarStreakPopup::Describe(TypeDescription<Self> type) {
    type.Base<BaseEventPopup<WinStreakPopupConfig>>()
        .Fields<&Self::progressBar, &Self::rewardsMarkers, &Self::mascot, &Self::timer, &Self::description,
                &Self::descriptionKeys, &Self::mascotSprites, &Self::tierAnimations, &Self::animationComponent,
                &Self::boosterSpriteDictionary>();
}
DESCRIBED_TYPE(SugarStreakPopup, "Tarrowby.SugarStreakPopup")

}
