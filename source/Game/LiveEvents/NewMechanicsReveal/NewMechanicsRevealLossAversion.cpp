/*
 * Limits the warning to an open portal of one behaviour, since a closed portal leaves nothing to
 * lose.
 */
#include "Game/EventKit/Level/AbstractLossAversionEventComponent.h"
#include "Game/LiveEvents/NewMechanicsReveal/INewMechanicsRevealQuestModel.h"
#include "Game/Player/Worlds/SuperRainbowCake.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// Warns that giving up closes the portal to the super rainbow.
class NewMechanicsRevealLossAversion final : public AbstractLossAversionEventComponent {
public:
    bool IsEligible() const override {
        // The cast gives null if the component belongs to another kind of event, which then isn't
        // eligible.
        const auto *portal = dynamic_cast<const INewMechanicsRevealQuestModel *>(EventModel());
        // A portal with another key gets no warning, even while it is open.
        return portal && portal->OpenPortalBehaviorKey() == SuperRainbowCakeHelper::PORTAL_KEY &&
               portal->IsPortalOpen();
    }

    static void Describe(TypeDescription<NewMechanicsRevealLossAversion> type) {
        type.Base<AbstractLossAversionEventComponent>();
    }
};
DESCRIBED_TYPE(NewMechanicsRevealLossAversion, "Tarrowby.NewMechanicsRevealLossAversion")

}
