/*
 * Arranges the default banner by the popup's state: BindPopupState picks the chef, the text and
 * either the goals or the badges, while Activate fills the goals and binds the difficulty skin,
 * and Deactivate clears up. The state has to be bound before Activate, which reads it to decide
 * about the text. It can be bound again while the banner is shown, so each time starts with goals
 * and badges hidden.
 */
#include "Game/Accounts/IAgeGateService.h"
#include "Game/Cards/LevelGoalsBanner.h"
#include "Game/EventKit/Level/AchievementEventBadgesBannerComponent.h"
#include "Game/EventKit/Level/DesperateBuyPopupsBanner.h"
#include "Game/Hud/Skins/DifficultySkins.h"

#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

// Shows the chef with a few words, and the badges of the events that the level counts for. When the player wants to
// leave, the goals that are still open replace the badges.
class DesperateBuyPopupsDefaultBanner final : public UntypedDesperateBuyPopupsBanner {
public:
    void BindPopupState(DesperateBuyPopupState state) override {
        UntypedDesperateBuyPopupsBanner::BindPopupState(state);
        HideParts();
        // Leaves the chef and the text as they were; just the goals and badges are hidden.
        if (state == DesperateBuyPopupState::LossAversion)
            return;
        const bool isFree = state == DesperateBuyPopupState::OutOfMoves_FTUE;
        sadChefObject->SetActive(!isFree);
        happyChefObject->SetActive(isFree);
        loseProgressText->Host()->SetActive(true);
        // Free moves come first, whatever the age gate says. Otherwise the permission for social
        // networks decides between the two warnings about lost progress.
        loseProgressText->SetText(Norvex::Services::Translation()->Translate(
            isFree                                                      ? "db_ftue_oom"
            : IAgeGateService::IsGranted(AgePermission::SocialNetworks) ? "desp_buy_dont_lose_progress"
                                                                        : "age_gate_you_will_lose_progress"));
        // Returns before the badges are touched: those of an earlier state stay in place under
        // their hidden object until the next setup or Deactivate.
        if (state == DesperateBuyPopupState::AreYouSure)
            return goalsBannerComponent->Host()->SetActive(true);
        // The empty list means that no class of events is left out.
        badgesBannerComponent->SetupAchievementEventBadges({});
        // The count is that of the setup just done, so it must be read after it. With 0 badges the
        // whole part stays hidden.
        badgesBannerComponent->Host()->SetActive(badgesBannerComponent->GetBadgesShownCount() > 0);
    }

    void Activate() override {
        UntypedDesperateBuyPopupsBanner::Activate();
        // A banner that first appears with the question "Are you sure?" shows no text. One that was there before isn't
        // activated again, so it keeps its text.
        if (dbPopupState == DesperateBuyPopupState::AreYouSure) {
            loseProgressText->SetText("");
            loseProgressText->Host()->SetActive(false);
        }
        // Done in every state, though the goals may be hidden now, because a later change to "Are
        // you sure?" only switches them on and doesn't fill them.
        goalsBannerComponent->SetupView(true);
        difficultySkin->Bind();
    }
    void Deactivate() override {
        // Hiding the part wouldn't destroy the badges, so that is done here.
        badgesBannerComponent->Cleanup();
        difficultySkin->Unbind();
        HideParts();
        UntypedDesperateBuyPopupsBanner::Deactivate();
    }

    static void Describe(TypeDescription<DesperateBuyPopupsDefaultBanner> type) {
        using Self = DesperateBuyPopupsDefaultBanner;
        // The popup state isn't listed among the fields, since BindPopupState sets it while the
        // game runs.
        type.Base<Norvex::AbstractModelBindableObject<>>()
            .Fields<&Self::loseProgressText, &Self::sadChefObject, &Self::happyChefObject, &Self::goalsBannerComponent,
                    &Self::badgesBannerComponent, &Self::difficultySkin>();
    }

private:
    // Changes visibility only. The goals' contents and the badges are kept.
    void HideParts() const {
        goalsBannerComponent->Host()->SetActive(false);
        badgesBannerComponent->Host()->SetActive(false);
    }

    Ref<Label> loseProgressText;
    Ref<SceneObject> sadChefObject;
    Ref<SceneObject> happyChefObject;
    Ref<LevelGoalsBannerComponent> goalsBannerComponent;
    Ref<AchievementEventBadgesBannerComponent> badgesBannerComponent;
    Ref<ColorUIDifficultySkinComponent> difficultySkin;
};
DESCRIBED_TYPE(DesperateBuyPopupsDefaultBanner, "Tarrowby.DesperateBuyPopupsDefaultBanner")

}
