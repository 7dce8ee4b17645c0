/*
 * Offers analytics a "shards" value with one entry for each token quest it finds, stored under the
 * quest's tracking key. The numbers are read from the board's statistics when the value is asked
 * for, not when this source is created.
 */
#include "Game/EventKit/EventLookup.h"
#include "Game/Pets/Costumes/IPetsTokenSubQuestModel.h"
#include "MatchGame/Levels/IBoardStatsCollector.h"

#include "Engine/Analytics/AnalyticsDataSource.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// Tells analytics which tokens for pets the level has shown, and which were collected.
class PetTokenDataSource final : public AnalyticsDataSource {
public:
    PetTokenDataSource() {
        Provide({"shards"}, [] {
            const ServiceRef<MatchGame::IBoardStatsCollector> counts;
            // The const covers only the handle; Set can still add entries.
            const Dictionary shards;
            for (const auto *const quest : FindEvents<IPetsTokenSubQuestModel>()) {
                const std::string kind = quest->ObjectType();
                const std::string variant = quest->Variant();
                // With 5 tokens spawned and 3 collected, the entry holds amountCollected 3 and
                // amountSpawned 5.
                shards.Set(quest->TrackingKey(),
                           Dictionary{{"amountCollected", counts->GetBlocksCollectedByName(kind, variant)},
                                      {"amountSpawned", counts->GetBlocksSpawnedByName(kind, variant)}});
            }
            // Without token quests the value is empty, not a dictionary without entries.
            return shards.IsEmpty() ? Value() : Value(shards);
        });
    }
    static void Describe(TypeDescription<PetTokenDataSource> type) { type.Base<AnalyticsDataSource>(); }
};
DESCRIBED_TYPE(PetTokenDataSource, "Tarrowby.PetTokenDataSource")

}
