/*
 * Draws the event's progress badge from its model: a picture of the open or closed portal, and the
 * number of wins. Refresh reads everything afresh and keeps nothing, so a change shows only after
 * the next call.
 */
#include "Game/EventKit/Badges/PortalProgressBadge.h"
#include "Game/LiveEvents/NewMechanicsReveal/INewMechanicsRevealQuestModel.h"
#include "Game/LiveEvents/NewMechanicsReveal/NewMechanicsAssets.h"

#include "Foundation/Describe.h"
#include "Hostside/Canvas/Image.h"

namespace Tarrowby {

class NewMechanicsRevealProgressBadge final : public PortalProgressBadge {
public:
    void Refresh() override {
        const auto *reveal = ModelAs<INewMechanicsRevealQuestModel>();
        // With a model of another kind, the badge keeps its last look.
        if (!reveal)
            return;
        // This isn't IsPortalOpen: after the last win needed, the badge stays closed until the
        // player has been shown the opening.
        const bool isOpen = reveal->IsPortalVisuallyOpen();
        const NewMechanicsAssets &assets = reveal->Assets();
        badgeImage->SetSprite(
            (isOpen ? assets.InGameProgressPortalPortalOpenSprite : assets.InGameProgressPortalPortalClosedSprite)
                .Get());
        ShowWins(isOpen, isOpen, reveal->CurrentWinCount(), reveal->WinRequireLevels());
    }

    static void Describe(TypeDescription<NewMechanicsRevealProgressBadge> type) {
        type.Base<PortalProgressBadge>().Fields<&NewMechanicsRevealProgressBadge::badgeImage>();
    }

protected:
    // Not shown beside the event's loss-aversion view, which says more.
    bool CanShowContextDesperateBuy(Norvex::IEventModel &model) override {
        return !IsEligibleForLossAversion(model) && CanShowLoseProgress(model);
    }

private:
    Ref<Image> badgeImage;
};
DESCRIBED_TYPE(NewMechanicsRevealProgressBadge, "Tarrowby.NewMechanicsRevealProgressBadge")

}
