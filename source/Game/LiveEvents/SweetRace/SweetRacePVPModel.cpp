/*
 * Gives the sweet race its own described model and tracking types on top of the shared collection
 * competition. The model adds only the event settings mark, while the tracking reports a fixed
 * event id and reads its amounts from the competition model that it is handed.
 */
#include "Game/EventKit/EventSettings.h"
#include "Game/EventKit/Pvp/BaseCollectionPVPModel.h"
#include "Game/EventKit/Pvp/BasePVPTracking.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// The sweet race: players compete in collecting pieces of one kind.
class SweetRacePVPModel final : public BaseCollectionPVPModel {
public:
    static void Describe(TypeDescription<SweetRacePVPModel> type) {
        type.Base<BaseCollectionPVPModel>().Mark(EventSettings());
    }
};
DESCRIBED_TYPE(SweetRacePVPModel, "Tarrowby.SweetRacePVPModel")

class SweetRacePVPTracking final : public CappedPVPTracking {
public:
    std::string GetEventId(Norvex::IEventModel &) const override { return "PvpSweetRace"; }
    int32_t GetRequiredQuantity(Norvex::IEventModel &model) const override {
        const auto *race = dynamic_cast<const BaseCollectionPVPModel *>(&model);
        return race ? race->Amount() : 0;
    }
    std::optional<int32_t> GetCurrentQuantity(Norvex::IEventModel &model) const override {
        const auto *race = dynamic_cast<const BaseCollectionPVPModel *>(&model);
        // Capped at the goal: with an amount of 100, a count of 130 is reported as 100. Another
        // kind of model gives 0, not an empty value.
        return race ? std::min(race->Amount(), race->GetCount(false)) : 0;
    }

    static void Describe(TypeDescription<SweetRacePVPTracking> type) { type.Base<CappedPVPTracking>(); }
};
DESCRIBED_TYPE(SweetRacePVPTracking, "Tarrowby.SweetRacePVPTracking")

}
