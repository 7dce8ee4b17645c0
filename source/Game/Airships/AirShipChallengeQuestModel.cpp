/*
 * Reads an airship challenge from the event's config data and tells quest tracking what to count.
 * The model looks up its two settings on each call, and the tracking takes its target from the
 * model's amount. Both are registered by name, and the model also marks the settings that its
 * events must have.
 */
#include "Game/Airships/IAirShipChallengeQuestModel.h"
#include "Game/EventKit/EventSettings.h"
#include "Game/EventKit/Quests/BaseQuestTracking.h"
#include "Game/EventKit/Quests/BaseTBQuestModel.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// A challenge: the airship, and the number of levels that earn it.
class AirShipChallengeQuestModel final : public BaseTBQuestModel, public virtual IAirShipChallengeQuestModel {
public:
    // A missing setting gives an empty key here and an amount of 0 below.
    std::string AirShipId() const override { return ConfigData<std::string>("airShipId", ""); }
    int32_t Amount() const override { return ConfigData<int32_t>("amount", 0); }

    static void Describe(TypeDescription<AirShipChallengeQuestModel> type) {
        type.Base<BaseTBQuestModel>().Mark(EventSettings().Has<std::string>("airShipId").Has<int32_t>("amount"));
    }
};
DESCRIBED_TYPE(AirShipChallengeQuestModel, "Tarrowby.AirShipChallengeQuestModel")

class AirShipChallengeQuestTracking final : public BaseQuestTracking {
public:
    std::string GetEventId(Norvex::IEventModel &) const override { return "airship"; }
    int32_t GetRequiredQuantity(Norvex::IEventModel &model) const override {
        // The cast asks for this concrete class, so a model of another kind gets a required
        // quantity of 0.
        const auto *challenge = dynamic_cast<const AirShipChallengeQuestModel *>(&model);
        return challenge ? challenge->Amount() : 0;
    }

    static void Describe(TypeDescription<AirShipChallengeQuestTracking> type) { type.Base<BaseQuestTracking>(); }
};
DESCRIBED_TYPE(AirShipChallengeQuestTracking, "Tarrowby.AirShipChallengeQuestTracking")

}
