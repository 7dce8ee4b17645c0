/*
 * Puts the streak on the cards that offer a last purchase before a level is lost. Activate fills
 * the goals, the badges, the streak and the warning text, while BindPopupState chooses which of
 * these parts the current card shows. The streak is read from the model's snapshot and not from
 * its current tier, so the card keeps showing what the level began with. Deactivate stops the
 * animations and hides the parts again.
 */
#include "Game/Accounts/IAgeGateService.h"
#include "Game/Cards/LevelGoalsBanner.h"
#include "Game/EventKit/Level/AchievementEventBadgesBannerComponent.h"
#include "Game/EventKit/Level/DesperateBuyPopupsBanner.h"
#include "Game/LiveEvents/SyrupSurf/ISurfStreakQuestModel.h"
#include "Game/LiveEvents/SyrupSurf/SurfStreakViews.h"

#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

// Shows the streak as it was when the level began, and warns that it would be lost.
class DesperateBuyPopupsSurfStreakBanner final : public DesperateBuyPopupsBanner<ISurfStreakQuestModel> {
public:
    void BindPopupState(DesperateBuyPopupState state) override {
        DesperateBuyPopupsBanner::BindPopupState(state);
        // Hidden first, since the banner can pass from one state to another and must not keep
        // parts of the last one. LossAversion turns none of them on again.
        HideParts();
        if (state == DesperateBuyPopupState::AreYouSure) {
            goalsBannerComponent->Host()->SetActive(true);
            areYouSureTextObject->SetActive(true);
            AYSLayout->SetActive(true);
        } else if (state != DesperateBuyPopupState::LossAversion) {
            outOfMovesTextObject->SetActive(true);
            nonGoalsBannerParent->SetActive(true);
            OOMLayout->SetActive(true);
            rewardBoostersComponent->PlayOpenStartShellAnimation();
        }
    }

    void Activate() override {
        DesperateBuyPopupsBanner::Activate();
        goalsBannerComponent->SetupView(true);
        // Leaves out the streak's own badge, which would say the same.
        badgesBannerComponent->SetupAchievementEventBadges(Model ? std::vector{&Type::OfObject(*Model)}
                                                                 : std::vector<const Type *>());
        // Without a badge to show, the whole row is hidden instead of leaving an empty frame.
        badgesBannerComponent->Host()->SetActive(badgesBannerComponent->GetBadgesShownCount() > 0);
        ShowStreak();
        loseProgressText->SetText(Norvex::Services::Translation()->Translate(IAgeGateService::IsKnownToBeUnderAge()
                                                                                 ? "age_gate_you_will_lose_progress"
                                                                                 : "desp_buy_dont_lose_progress"));
    }
    // Stops the bar's routines and clears the badges before the base class takes the banner down.
    void Deactivate() override {
        surfStreakProgressBarComponent->Cleanup();
        badgesBannerComponent->Cleanup();
        HideParts();
        DesperateBuyPopupsBanner::Deactivate();
    }
    // Called by the mascot's clip.
    void PlayMascotIdleAnimationEvent() {}

    static void Describe(TypeDescription<DesperateBuyPopupsSurfStreakBanner> type);

private:
    // Can be const because it changes only the objects that the fields refer to, not the fields.
    void HideParts() const {
        for (const Ref<SceneObject> &part :
             {outOfMovesTextObject, areYouSureTextObject, nonGoalsBannerParent, OOMLayout, AYSLayout})
            part->SetActive(false);
        goalsBannerComponent->Host()->SetActive(false);
    }
    void ShowStreak() const {
        // Without a model the tier, the tier count and the boosters are all empty, so the bar
        // reads 0/0.
        const int32_t tier = Model ? Model->PureSnapshotTier() : 0;
        std::vector<std::string> boosters;
        // Entries that are not text, or are empty, are left out, so that the remaining boosters
        // fill the images without gaps.
        for (const Value &booster : Model ? Model->GetSnapshotBoosters() : List()) {
            if (booster.IsText() && !booster.AsText().empty())
                boosters.emplace_back(booster.AsText());
        }
        surfStreakProgressBarComponent->SetupProgressBar(tier, Model ? int32_t(Model->Tiers().Count()) : 0);
        // Passing the same tier as current and previous makes the shell appear already open with
        // its boosters, without the stars that mark a change. At tier 0 it shows no boosters.
        rewardBoostersComponent->Setup(tier, boosters, tier);
    }

    Ref<Label> loseProgressText;
    Ref<SceneObject> outOfMovesTextObject;
    Ref<SceneObject> areYouSureTextObject;
    // Its host is turned on here only for AreYouSure; the out-of-moves parts take its place in the
    // other states that show something.
    Ref<LevelGoalsBannerComponent> goalsBannerComponent;
    Ref<SceneObject> nonGoalsBannerParent;
    Ref<AchievementEventBadgesBannerComponent> badgesBannerComponent;
    Ref<SurfStreakProgressBarComponent> surfStreakProgressBarComponent;
    Ref<SurfStreakV2RewardBoostersComponent> rewardBoostersComponent;
    Ref<SceneObject> OOMLayout;
    Ref<SceneObject> AYSLayout;
};

void DesperateBuyPopupsSurfStreakBanner::Describe(TypeDescription<DesperateBuyPopupsSurfStreakBanner> type) {
    using Self = DesperateBuyPopupsSurfStreakBanner;
    type.Base<Norvex::AbstractModelBindableObject<>>()
        .Fields<&Self::loseProgressText, &Self::outOfMovesTextObject, &Self::areYouSureTextObject,
                &Self::goalsBannerComponent, &Self::nonGoalsBannerParent, &Self::badgesBannerComponent,
                &Self::surfStreakProgressBarComponent, &Self::rewardBoostersComponent, &Self::OOMLayout,
                &Self::AYSLayout>()
        .Methods<&Self::PlayMascotIdleAnimationEvent>();
}
DESCRIBED_TYPE(DesperateBuyPopupsSurfStreakBanner, "Tarrowby.DesperateBuyPopupsSurfStreakBanner")

}
