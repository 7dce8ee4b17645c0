/*
 * Adds two texts to the base class's info view when it gets its model: a description with the
 * amount that a player needs for a share, and the goal. Both are read in Setup, so later changes
 * don't show until it runs again.
 */
#include "Game/EventKit/Contests/PVPStateBinders.h"
#include "Game/LiveEvents/CommonTreasure/TeamworkTreasurePVPModel.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// Shows how many pieces each player must give, and the group's goal. That is always the setting "amount", even if
// "amountPerUser" determines the real goal.
class TeamworkTreasurePVPInfoStateBinder final : public PVPInfoStateBinder {
public:
    void Setup(Norvex::IEventModel *const &model) override {
        PVPInfoStateBinder::Setup(model);
        const auto *treasure = ModelAs<TeamworkTreasurePVPModel>();
        if (!treasure)
            return;
        // An empty key leaves descriptionText untouched, so a layout without this text needs no
        // label there. The goal has no such switch, and its label must be set.
        if (!descriptionKey.empty())
            descriptionText->SetText(
                Norvex::Services::Translation()->Translate(descriptionKey, treasure->RewardEligibleAmount()));
        goalText->SetText(ToText(treasure->Amount()));
    }
    static void Describe(TypeDescription<TeamworkTreasurePVPInfoStateBinder> type) {
        using Self = TeamworkTreasurePVPInfoStateBinder;
        type.Base<PVPInfoStateBinder>().Fields<&Self::descriptionText, &Self::goalText, &Self::descriptionKey>();
    }

private:
    Ref<Label> descriptionText;
    Ref<Label> goalText;
    std::string descriptionKey = "lb_cooperative_intro_body";
};
DESCRIBED_TYPE(TeamworkTreasurePVPInfoStateBinder, "Tarrowby.TeamworkTreasurePVPInfoStateBinder")

}
