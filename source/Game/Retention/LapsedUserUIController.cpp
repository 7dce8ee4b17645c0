/*
 * Draws the gifts popup's content from the model and a state set from outside. Bind() fills the
 * gift row, buttons and texts once and follows the SecondTicker; after that only the countdown
 * changes, until Unbind(). SetState() has to come before Bind(), and claimingLastGift has to be
 * read before SetVisibility() and SetDescription(), which both depend on it.
 */
#include "Game/Retention/LapsedUserUIController.h"

#include "Game/Achievements/AchievementValidators.h"
#include "Game/Retention/LapsedUserAchievementModel.h"

#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Motion/ClipCommands.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

LapsedUserAchievementModel *LapsedUserUIController::Model() {
    return FindFirstAchievement<LapsedUserAchievementModel>();
}

void LapsedUserUIController::Bind() {
    const LapsedUserAchievementModel *model = Model();
    // InitializeGifts() and SetDescription() dereference the model unchecked, so nothing may be
    // drawn without one.
    if (!model)
        return;
    InitializeGifts();
    // Read once, so that burst, text and timer agree even if the event runs short of time while
    // they are shown.
    claimingLastGift = model->LastGiftGranted();
    giftBurstImage->SetSprite((claimingLastGift ? blueGiftBurstTexture : yellowGiftBurstTexture).Get());
    SetVisibility();
    SetDescription();
    SecondTicker::Follow({this, &LapsedUserUIController::UpdateTimer});
    // Fills the label now, as the ticker would leave the old text until its next call.
    UpdateTimer();
    giftBurst->SetLocalRotation(Quaternion::Identity);
    animationController->Execute(animationClip.Get());
}

void LapsedUserUIController::Unbind() {
    SecondTicker::Leave({this, &LapsedUserUIController::UpdateTimer});
    animationController->Reset();
}

void LapsedUserUIController::InitializeGifts() {
    const LapsedUserAchievementModel &model = *Model();
    // The shortest list decides: 6 gifts, 6 texts and 5 sparkles fill only 5 places. Checkmarks
    // are left out of this and checked by index, since a gift can do without one.
    const size_t count = std::min({giftSparkles.size(), gifts.size(), giftTexts.size()});
    for (size_t index = 0; index < count; ++index) {
        const int32_t number = int32_t(index) + 1;
        // With 4 gifts configured and 6 places, places 5 and 6 are hidden.
        gifts[index]->SetActive(number <= model.NumRewards());
        giftTexts[index]->SetText(Services::Translation()->Translate(giftKey, number));
        const bool isEarned = number <= model.RewardsEarned();
        if (index < giftCheckmarks.size())
            giftCheckmarks[index]->SetActive(isEarned);
        if (giftSparkles[index])
            giftSparkles[index]->SetActive(number == model.NumRewards() && !isEarned);
    }
}

void LapsedUserUIController::SetVisibility() {
    const bool isEarned = state == State::RewardEarned;
    giftBoxImage->Host()->SetActive(isEarned);
    claimButton->SetActive(isEarned);
    continueButton->SetActive(!isEarned);
    // Has to match UpdateTimer(), which writes the event countdown under the same condition.
    eventTimer->SetActive(isEarned && !claimingLastGift);
    giftTimer->SetActive(state == State::Waiting);
    titleText->SetText(
        Services::Translation()->Translate(state == State::NoConnection ? titleKeyNoConnection : titleKey));
}

// --- What the player is told ---

template <typename... Arguments>
void LapsedUserUIController::SetDescriptionText(std::string_view key, const Arguments &...arguments) {
    mainDescriptionText->SetText(Services::Translation()->Translate(key, arguments...));
}

void LapsedUserUIController::SetDescription() {
    const LapsedUserAchievementModel &model = *Model();
    const int64_t claims = model.MaxClaimsLeft();
    // Compared below with the claims the player still has time for. With 6 gifts and 2 earned, 4
    // are left: 3 claims mean missing out, 4 an exact fit with no day to spare, and 5 some slack.
    const int64_t giftsLeft = model.NumRewards() - model.RewardsEarned();
    // The last gift is handled before the comparisons: MaxClaimsLeft() is 0 then, and with gifts
    // left over they would announce 0 more.
    if (state == State::NoConnection)
        SetDescriptionText(noConnectionKey);
    else if (state == State::Waiting && claims < giftsLeft)
        SetDescriptionText(waitingMissingOutKey);
    else if (state == State::Waiting)
        SetDescriptionText(waitingOnTrackOrEqualKey, model.RewardsEarned() + 1);
    else if (claimingLastGift)
        SetDescriptionText(finalTextKey);
    else if (claims < giftsLeft)
        SetPreClaimDescriptionMissingOut(claims);
    else if (claims == giftsLeft)
        SetPreClaimDescriptionEqual(giftsLeft, claims);
    else
        SetPreClaimDescriptionOnTrack(giftsLeft, claims);
}

void LapsedUserUIController::SetPreClaimDescriptionMissingOut(int64_t maxClaimsLeft) {
    // Set in each of the three cases, as the background may still show another one from an earlier
    // Bind().
    eventTimerBackground->SetSprite(warningBackground.Get());
    if (maxClaimsLeft == 1)
        SetDescriptionText(preClaimMissingOutKey1Gift);
    else
        SetDescriptionText(preClaimMissingOutKey, maxClaimsLeft);
}

// The translation gets claims before gifts here, but gifts before claims in
// SetPreClaimDescriptionOnTrack(), so the arguments must keep the order of their key.
void LapsedUserUIController::SetPreClaimDescriptionEqual(int64_t giftsLeft, int64_t maxClaimsLeft) {
    eventTimerBackground->SetSprite(warningBackground.Get());
    if (giftsLeft == 1 && maxClaimsLeft == 1)
        SetDescriptionText(preClaimEqualKeyAllEqual);
    else if (giftsLeft == 1)
        SetDescriptionText(preClaimEqualKey1Gift, maxClaimsLeft);
    else if (maxClaimsLeft == 1)
        SetDescriptionText(preClaimEqualKey1Day, giftsLeft);
    else
        SetDescriptionText(preClaimEqualKey, maxClaimsLeft, giftsLeft);
}

void LapsedUserUIController::SetPreClaimDescriptionOnTrack(int64_t giftsLeft, int64_t maxClaimsLeft) {
    eventTimerBackground->SetSprite(normalBackground.Get());
    const int32_t earned = Model()->RewardsEarned();
    if (giftsLeft == 1)
        SetDescriptionText(preClaimOnTrackKey1Gift, earned, maxClaimsLeft);
    else
        SetDescriptionText(preClaimOnTrackKey, earned, giftsLeft, maxClaimsLeft);
}

// --- Countdowns ---

void LapsedUserUIController::UpdateTimer() {
    if (state == State::Waiting)
        UpdateGiftTimer();
    else if (state == State::RewardEarned && !claimingLastGift)
        UpdateEventTimer();
}

void LapsedUserUIController::UpdateGiftTimer() {
    // The model is looked up at each tick, since it may be gone while the content is still shown.
    if (const LapsedUserAchievementModel *model = Model())
        giftTimerText->SetText(TimeFormat::SecondsToHumanReadable(model->TimeUntilNextGift()));
}

void LapsedUserUIController::UpdateEventTimer() {
    if (const LapsedUserAchievementModel *model = Model())
        eventTimerText->SetText(TimeFormat::SecondsToHumanReadable(model->EventTimeLeft()));
}

void LapsedUserUIController::Describe(TypeDescription<LapsedUserUIController> type) {
    using Self = LapsedUserUIController;
    // The members state and claimingLastGift aren't listed; SetState() and Bind() set them at run
    // time.
    type.Base<AbstractBindableComponent>()
        .Fields<&Self::animationController, &Self::animationClip, &Self::mainDescriptionText, &Self::titleText,
                &Self::claimButton, &Self::continueButton, &Self::eventTimerText, &Self::eventTimer,
                &Self::eventTimerBackground, &Self::normalBackground, &Self::warningBackground, &Self::giftTimerText,
                &Self::giftTimer, &Self::giftBurst, &Self::giftBurstImage, &Self::blueGiftBurstTexture,
                &Self::yellowGiftBurstTexture, &Self::giftBoxImage, &Self::gifts, &Self::giftSparkles,
                &Self::giftCheckmarks, &Self::giftTexts>()
        .Methods<&Self::OnClaimButton, &Self::OnContinueButton>();
}
DESCRIBED_TYPE(LapsedUserUIController, "Tarrowby.LapsedUserUIController")

}
