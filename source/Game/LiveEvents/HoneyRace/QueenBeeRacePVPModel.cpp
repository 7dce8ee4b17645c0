#include "Game/EventKit/EventSettings.h"
#include "Game/EventKit/Pvp/BaseCollectionPVPModel.h"
#include "Game/EventKit/Pvp/BasePVPTracking.h"
#include "Game/LiveEvents/CrownRace/CrownRacePVPModel.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// The honey race: a crown race in which a won level earns trophies for each collected piece of one kind. The trophies
// per piece depend on the attempt: see "trophyMultiplier" in the trophy table.
class QueenBeeRacePVPModel final : public CrownRacePVPModel {
public:
    static constexpr std::string_view KEY_TROPHY_MULTIPLIER = "trophyMultiplier";

    int32_t GetNumTrophyMultiplier(int32_t attempt) const {
        return TrophyTable::NumberOf(Trophies().Find(attempt, {}), KEY_TROPHY_MULTIPLIER);
    }
    int32_t GetNumTrophiesForAttempt(int32_t attempt, std::string &crownType) const override {
        crownType = TrophyTable::CrownTypeOf(Trophies().Find(attempt, {}));
        return GetNumTrophyMultiplier(attempt) * CollectionPVPEvent(*this).GetCount(false);
    }
    // Ignores the difficulty: trophies depend on the attempt and the collected pieces.
    int32_t GetNumTrophiesForAttempt(int32_t attempt, int32_t, std::string &crownType) const override {
        return GetNumTrophiesForAttempt(attempt, crownType);
    }

    static void Describe(TypeDescription<QueenBeeRacePVPModel> type) {
        type.Base<CrownRacePVPModel>().Mark(
            EventSettings()
                .Has<std::string>("objectType", "variant")
                .Has<int32_t>("amount")
                .Has<List>("trophies", EventSettings().Has<int32_t>(KEY_TROPHY_MULTIPLIER)));
    }
};
DESCRIBED_TYPE(QueenBeeRacePVPModel, "Tarrowby.QueenBeeRacePVPModel")

class QueenBeeRacePVPTracking final : public BasePVPTracking {
public:
    std::string GetEventId(Norvex::IEventModel &) const override { return "PvpQueenBeeRace"; }

    static void Describe(TypeDescription<QueenBeeRacePVPTracking> type) { type.Base<BasePVPTracking>(); }
};
DESCRIBED_TYPE(QueenBeeRacePVPTracking, "Tarrowby.QueenBeeRacePVPTracking")

}
