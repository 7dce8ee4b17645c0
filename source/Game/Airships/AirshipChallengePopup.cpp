/*
 * Fills the popup of an airship challenge with its airship, countdown, progress bar and texts.
 * Setup finds the challenge in the event's model and reads the progress, and BindComponents needs
 * both, so it does its own part only once a challenge is set. The base class calls
 * UpdateQuestTimer every second while the popup is shown.
 */
#include "Game/Airships/AirshipPopup.h"
#include "Game/Airships/IAirShipChallengeQuestModel.h"
#include "Game/Debug/IDebugService.h"
#include "Game/EventKit/Popups/EventPopup.h"
#include "Game/Player/Stats.h"
#include "Game/Player/User.h"

#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Numbers.h"
#include "Hostside/Canvas/Image.h"

namespace Tarrowby {

using namespace Norvex;

using AirshipChallengePopupConfig = PlainEventPopupConfig<CanvasViewType::AIRSHIP_CHALLENGE>;

// Shows a challenge: the airship, and how many levels are still missing.
class AirshipChallengePopup final : public AirshipPopup<BaseEventPopup<AirshipChallengePopupConfig>> {
    using Self = AirshipChallengePopup;

public:
    void BindComponents() override;

    // For testers.
    void CheatAddScore() { CheatEditScore(1); }
    void CheatSubtractScore() { CheatEditScore(-1); }
    // Changes the player's own count of beaten levels, not the challenge, so other code that reads
    // these stats sees the change too. The progress is then read again to update the bar and the
    // counter.
    void CheatEditScore(int32_t value) {
        const Stats &stats = *ServiceRef<User>()->GetComponent<Stats>();
        stats.SetBeatenLevels(stats.BeatenLevels() + value);
        ReadProgress();
    }

    static void Describe(TypeDescription<Self> type);

protected:
    bool Setup() override {
        if (!BasePopup::Setup())
            return false;
        // Null for a model of another kind. The popup still opens then, with a counter of 0/0 and
        // no airship.
        challenge = dynamic_cast<IAirShipChallengeQuestModel *>(Model());
        UpdateQuestTimer();
        ReadProgress();
        return true;
    }
    void UpdateQuestTimer() override {
        if (challenge)
            SetText(timerText, TimeFormat::MillisecondsToHumanReadable(challenge->TimeLeft()));
    }

private:
    float Progress() const {
        // The challenge interface is cast across to the quest interface, which has the progress.
        // Without a quest it counts as 0.
        const auto *quest = dynamic_cast<const IQuestModel *>(challenge.Get());
        return quest ? quest->Progress() : 0;
    }
    void ReadProgress() {
        // Turns the fraction into whole levels: 0.3 of 10 levels gives 3. Rounding keeps a product
        // just below a whole number from losing a level. The amount must be set before
        // UpdateProgress, which prints it.
        currentProgressAmount = challenge ? int32_t(RoundHalfEven(Progress() * float(challenge->Amount()))) : 0;
        UpdateProgress(Progress());
    }
    void UpdateProgress(float progress) {
        if (progressBar)
            progressBar->SetFillAmount(progress);
        SetText(progressText, Format("{0}/{1} {2}", currentProgressAmount, challenge ? challenge->Amount() : 0,
                                     Services::Translation()->Translate("levels_text")));
    }
    static void SetText(const Ref<Label> &label, const std::string &text) {
        // An empty text leaves the label as it is.
        if (label && !text.empty())
            label->SetText(text);
    }

    Ref<Image> progressBar;
    Ref<Label> descriptionText, progressText;
    Ref<Hostside::Transform> debugPlusButtonTransform, debugMinusButtonTransform;

    Ref<IAirShipChallengeQuestModel> challenge;
    int32_t currentProgressAmount = 0;
};

void AirshipChallengePopup::BindComponents() {
    BasePopup::BindComponents();
    if (!challenge)
        return;
    ShowAirship(challenge->AirShipId());
    const auto texts = Services::Translation();
    // Uses the rounded count from ReadProgress: with 3 of 10 levels beaten, 7 are missing.
    const int32_t missing = challenge->Amount() - currentProgressAmount;
    SetText(descriptionText,
            texts->Translate("quest_available_description_text",
                             texts->Translate("quest_requirement_text_levels_with_boosters", missing)));
    const ServiceRef<IDebugService> debug;
    if (!debug || !debug->Enabled() || !debugPlusButtonTransform || !debugMinusButtonTransform)
        return;
    debug->CreateDebugButton(*debugPlusButtonTransform, {this, &Self::CheatAddScore}, "+");
    debug->CreateDebugButton(*debugMinusButtonTransform, {this, &Self::CheatSubtractScore}, "-");
}

void AirshipChallengePopup::Describe(TypeDescription<Self> type) {
    type.Base<AirshipPopup>()
        .Fields<&Self::progressBar, &Self::descriptionText, &Self::progressText, &Self::debugPlusButtonTransform,
                &Self::debugMinusButtonTransform>();
}
DESCRIBED_TYPE(AirshipChallengePopup, "Tarrowby.AirshipChallengePopup")

}
