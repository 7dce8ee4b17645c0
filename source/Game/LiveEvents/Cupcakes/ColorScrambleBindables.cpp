/*
 * Decides where the event's decorations appear outside its own screens and what they show. The
 * assets component offers them for the play button and for offer banners, the overlay watches each
 * second for the end of the bonus, and the progress badge shows the pots at stake in a level. All
 * of them read the event's model and keep no copy of its state.
 */
#include "Game/EventKit/Badges/EventProgressBadges.h"
#include "Game/EventKit/Components/EventBindableObjectComponent.h"
#include "Game/LiveEvents/Cupcakes/ColorScrambleGemModel.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"

#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Hostside/Text/Label.h"

// The parts of the live event "Cupcake Window" that appear on other screens.
namespace Tarrowby {

// Answers for each place whether the event's asset belongs there. Without an active model the
// answer is no everywhere.
class ColorScrambleBindableAssetsComponent final : public EventBindableObjectComponent {
public:
    static void Describe(TypeDescription<ColorScrambleBindableAssetsComponent> type) {
        type.Base<EventBindableObjectComponent>();
    }

private:
    bool ShouldProvideAssetForManager(const ModelBindableObjectManager &manager) const override {
        const auto *colors = ActiveModel<ColorScrambleGemModel>();
        if (!colors)
            return false;
        // The play button is settled entirely in this branch and never reaches the banner's rules.
        // A missing user or level manager means no icon, and so does side content, even while a
        // bonus runs.
        if (manager.Location() == BindableObjectLocation::PLAY_BUTTON_ICON) {
            const Norvex::ServiceRef<User> user;
            const auto *levels = user ? user->GetComponent<ILevelProgressionManager>() : nullptr;
            return levels && !levels->IsSideContentActive() && colors->HasActivatedBonuses();
        }
        const Norvex::PlayerFacingStates state = colors->CurrentState();
        // A banner needs more than a running bonus: the first try bonus has to apply to the
        // player's current level, and the event has to be in START or PROGRESS.
        return IsBannerOfOffer(manager) &&
               (state == Norvex::PlayerFacingStates::START || state == Norvex::PlayerFacingStates::PROGRESS) &&
               colors->IsFirstTryBonusAppliedOnCurrentLevel();
    }
};
DESCRIBED_TYPE(ColorScrambleBindableAssetsComponent, "Tarrowby.ColorScrambleBindableAssetsComponent")

// Decorates a button or a popup while a bonus runs, and is removed when the bonus has ended.
class ColorScrambleBonusOverlay final : public Norvex::AbstractModelBindableObject<ColorScrambleGemModel> {
public:
    void Activate() override {
        AbstractModelBindableObject::Activate();
        // The ticker is joined after the base class has activated and left before it deactivates,
        // so no tick arrives outside that time. Follow and Leave have to name the same object and
        // method.
        Norvex::SecondTicker::Follow({this, &ColorScrambleBonusOverlay::CheckForBonusEnded});
    }
    void Deactivate() override {
        Norvex::SecondTicker::Leave({this, &ColorScrambleBonusOverlay::CheckForBonusEnded});
        AbstractModelBindableObject::Deactivate();
    }

    static void Describe(TypeDescription<ColorScrambleBonusOverlay> type) {
        type.Base<Norvex::AbstractModelBindableObject<>>();
    }

private:
    void CheckForBonusEnded() {
        // A missing model or an inactive event counts as an ended bonus too.
        if (Model && Model->IsActive() && Model->HasActivatedBonuses())
            return;
        // Leaves the ticker before asking for the new layout, so that the request is made once and
        // not each second. The play button's rule above also tests HasActivatedBonuses, so it no
        // longer offers the asset then.
        Norvex::SecondTicker::Leave({this, &ColorScrambleBonusOverlay::CheckForBonusEnded});
        RequestLayoutUpdate();
    }
};
DESCRIBED_TYPE(ColorScrambleBonusOverlay, "Tarrowby.ColorScrambleBonusOverlay")

// Shows how many pots, the event's tokens, the player would miss by losing the level.
class ColorScrambleProgressBadge final : public BaseEventProgressBadge {
public:
    void Refresh() override {
        if (const auto *colors = ModelAs<ColorScrambleGemModel>())
            scoreText->SetText(ToText(GetPotentialScoreDelta(*colors)));
    }

    static void Describe(TypeDescription<ColorScrambleProgressBadge> type) {
        type.Base<BaseEventProgressBadge>().Fields<&ColorScrambleProgressBadge::scoreText>();
    }

protected:
    // The badge is about what a loss would cost, so it stays away from the screen after a win.
    bool CanShowWinProgress(Norvex::IEventModel &) override { return false; }
    bool CanShowLoseProgress(Norvex::IEventModel &model) override { return CanShowCommon(model); }

private:
    // Gives 0 for another kind of model or one without a progress coordinator. CanShowCommon needs
    // more than 0, so the badge is hidden in those cases.
    static int32_t GetPotentialScoreDelta(const Norvex::IEventModel &model) {
        const auto *colors = dynamic_cast<const ColorScrambleGemModel *>(&model);
        return colors && colors->ProgressCoordinator() ? colors->ProgressCoordinator()->PotentialScoreDelta() : 0;
    }
    static bool IsInProgress(const Norvex::IEventModel &model) {
        const auto *colors = dynamic_cast<const ColorScrambleGemModel *>(&model);
        return colors && colors->GemUserEvent()->State == GemUserEventState::InProgress;
    }
    static bool CanShowCommon(const Norvex::IEventModel &model) {
        // The player's own state and the event's clock are separate conditions, and both have to
        // allow it. With 3 pots at stake the badge shows "3", and with 0 it doesn't appear.
        return IsInProgress(model) && model.IsActiveWithTimeLeft() && GetPotentialScoreDelta(model) > 0;
    }

    Ref<Label> scoreText;
};
DESCRIBED_TYPE(ColorScrambleProgressBadge, "Tarrowby.ColorScrambleProgressBadge")

}
