/*
 * Decides whether a popup gets the draw's banner, with checks that go from the popup to the event
 * and then to the win streak. All of them must pass, and the first that fails ends the matter.
 */
#include "Game/EventKit/Components/EventBindableObjectComponent.h"
#include "Game/EventKit/Coordinators/MultiplierWinStreakProgressCoordinator.h"
#include "Game/LiveEvents/WaffleDraw/KenoGemModel.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// Provides the banner of the Waffle Draw in the out-of-moves popup if the player could lose a long win streak.
class KenoBindableAssetsComponent final : public EventBindableObjectComponent {
public:
    static void Describe(TypeDescription<KenoBindableAssetsComponent> type) {
        type.Base<EventBindableObjectComponent>();
    }

private:
    bool ShouldProvideAssetForManager(const ModelBindableObjectManager &manager) const override {
        // For a manager that isn't the offer's, the model isn't even looked up, so null covers
        // both reasons to refuse.
        const auto *keno = IsBannerOfOffer(manager) ? ActiveModel<KenoGemModel>() : nullptr;
        if (!keno)
            return false;
        const Norvex::PlayerFacingStates state = keno->CurrentState();
        const MultiplierWinStreakProgressCoordinator *coordinator = keno->ProgressCoordinator();
        // The coordinator may be null, so it is tested before its two conditions on the streak are
        // asked.
        return (state == Norvex::PlayerFacingStates::START || state == Norvex::PlayerFacingStates::PROGRESS) &&
               coordinator && coordinator->CanMakeProgressOnLevelWin() &&
               coordinator->IsValidInDesperateBuyPopupsBanner();
    }
};
DESCRIBED_TYPE(KenoBindableAssetsComponent, "Tarrowby.KenoBindableAssetsComponent")

}
