/*
 * Shows a player's progress through the gifts and passes button presses on as signals, without
 * acting on them. SetState() chooses the situation and Bind() then draws it; Unbind() ends the
 * countdown. The scene references are registered in Describe(), while state and claimingLastGift
 * belong to the current showing.
 */
#pragma once

#include "Engine/UI/Binding/ComponentBinder.h"
#include "Foundation/Signal.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

namespace Norvex::Commands {
class AnimationController;
}

namespace Tarrowby {

class LapsedUserAchievementModel;

// The content of LapsedUserPopup, which has one for portrait and one for landscape.
class LapsedUserUIController final : public Norvex::AbstractBindableComponent {
public:
    // RewardEarned: the popup has granted a gift. Waiting: the last gift was earned less than a day ago. NoConnection:
    // the clock can't be trusted.
    enum class State : int32_t { RewardEarned, Waiting, NoConnection };

    static constexpr std::string_view giftKey = "lapsed_user_gift_label";
    // For more claims than gifts left. Takes the gifts earned, the gifts left and the claims left;
    // the form for 1 gift omits the gifts left.
    static constexpr std::string_view preClaimOnTrackKey = "lapsed_user_pre_claim_on_track";
    static constexpr std::string_view preClaimOnTrackKey1Gift = "lapsed_user_pre_claim_on_track_1_gift";
    // For as many claims as gifts left. Takes the claims first and then the gifts.
    static constexpr std::string_view preClaimEqualKey = "lapsed_user_pre_claim_equal";
    static constexpr std::string_view preClaimEqualKey1Gift = "lapsed_user_pre_claim_equal_1_gift";
    static constexpr std::string_view preClaimEqualKey1Day = "lapsed_user_pre_claim_equal_1_day";
    static constexpr std::string_view preClaimEqualKeyAllEqual = "lapsed_user_pre_claim_equal_all_singular";
    // For fewer claims than gifts left. Takes the claims, and the form for 1 gift takes nothing.
    static constexpr std::string_view preClaimMissingOutKey = "lapsed_user_pre_claim_missing_out";
    static constexpr std::string_view preClaimMissingOutKey1Gift = "lapsed_user_pre_claim_missing_out_1_gift";
    // Takes the number of the next gift, which is 3 once two are earned.
    static constexpr std::string_view waitingOnTrackOrEqualKey = "lapsed_user_claimed_on_track_or_equal";
    static constexpr std::string_view waitingMissingOutKey = "lapsed_user_claimed_missing_out";
    static constexpr std::string_view finalTextKey = "lapsed_user_pre_claim_last_gift";
    static constexpr std::string_view noConnectionKey = "lapsed_user_no_connection";
    static constexpr std::string_view titleKey = "lapsed_user_header";
    static constexpr std::string_view titleKeyNoConnection = "lapsed_user_header_no_connection";

    // LapsedUserPopup connects its handlers here when set up and removes them when it closes.
    Signal<LapsedUserUIController> OnClaim;
    Signal<LapsedUserUIController> OnContinue;

    State GetState() const { return state; }
    // Only stores the value. Buttons and texts follow at the next Bind(), but UpdateTimer() goes
    // by it from the next tick on.
    void SetState(State value) { state = value; }

    void Bind() override;
    void Unbind() override;

    void InitializeGifts();
    void UpdateGiftTimer();
    void UpdateEventTimer();
    // Shows the text of this key. The arguments replace its placeholders.
    template <typename... Arguments>
    void SetDescriptionText(std::string_view key, const Arguments &...arguments);
    void SetPreClaimDescriptionMissingOut(int64_t maxClaimsLeft);
    void SetPreClaimDescriptionEqual(int64_t giftsLeft, int64_t maxClaimsLeft);
    void SetPreClaimDescriptionOnTrack(int64_t giftsLeft, int64_t maxClaimsLeft);

    void OnClaimButton() { OnClaim.Raise(); }
    void OnContinueButton() { OnContinue.Raise(); }

    static void Describe(TypeDescription<LapsedUserUIController> type);

private:
    // May be null, and is looked up at each use instead of being kept.
    static LapsedUserAchievementModel *Model();
    void SetVisibility();
    void SetDescription();
    void UpdateTimer();

    Ref<Norvex::Commands::AnimationController> animationController;
    Ref<Object> animationClip;
    Ref<Label> mainDescriptionText;
    Ref<Label> titleText;
    Ref<SceneObject> claimButton;
    Ref<SceneObject> continueButton;
    Ref<Label> eventTimerText;
    Ref<SceneObject> eventTimer;
    // Carries the warning sprite if there is no day to spare or gifts will be missed.
    Ref<Image> eventTimerBackground;
    Ref<Sprite> normalBackground;
    Ref<Sprite> warningBackground;
    Ref<Label> giftTimerText;
    Ref<SceneObject> giftTimer;
    Ref<RectTransform> giftBurst;
    Ref<Image> giftBurstImage;
    Ref<Sprite> blueGiftBurstTexture;
    Ref<Sprite> yellowGiftBurstTexture;
    Ref<Image> giftBoxImage;
    // These lists have one entry for each gift.
    std::vector<Ref<SceneObject>> gifts;
    std::vector<Ref<SceneObject>> giftSparkles;
    std::vector<Ref<SceneObject>> giftCheckmarks;
    std::vector<Ref<Label>> giftTexts;

    State state = State::RewardEarned;
    // Taken from LastGiftGranted() in Bind(). True also with gifts left over, if the event ends
    // before the next one is due.
    bool claimingLastGift = false;
};

}
