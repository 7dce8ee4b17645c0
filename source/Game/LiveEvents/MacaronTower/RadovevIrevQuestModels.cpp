/*
 * Counts collected pieces by colour and works out which are new to the player. The totals come
 * from the player's stats, limited to the colours that the configuration tracks.
 * RefreshLastProgress stores them as seen, and CollectedVariants returns the difference, so it has
 * to be called before the refresh.
 */
#include "Game/LiveEvents/MacaronTower/RadovevIrevQuestModels.h"

#include "Game/EventKit/EventSettings.h"
#include "Game/Player/Stats.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

std::vector<std::string> RadovevIrevQuestModel::TrackedVariants() const {
    std::vector<std::string> names;
    // A missing entry, or one that isn't a list, gives no names, and then nothing is counted.
    if (const Value tracked = ValueAt(ConfigTree(), "trackedVariants"); tracked.IsList())
        for (const Value &name : tracked.AsList())
            names.push_back(Convert<std::string>(name));
    return names;
}

RadovevIrevQuestModel::VariantCounts RadovevIrevQuestModel::CountVariants() const {
    VariantCounts counts;
    const Dictionary pieces = DictionaryAt(stats->Board(), ObjectType());
    // Each tracked colour gets an entry, with 0 if the stats hold no number for it.
    for (const std::string &variant : TrackedVariants())
        counts[variant] = Lenient<int64_t>(pieces, variant).value_or(0);
    return counts;
}

RadovevIrevQuestModel::VariantCounts RadovevIrevQuestModel::CollectedVariants() const {
    VariantCounts counts = CountVariants();
    // With 7 pieces in the stats and 5 seen, 2 are new. A colour without an entry in lastSeen
    // keeps its full count, as before the first refresh.
    for (auto &[variant, count] : counts)
        if (const auto seen = lastSeen.find(variant); seen != lastSeen.end())
            count -= seen->second;
    return counts;
}

void RadovevIrevQuestModel::RefreshLastProgress() {
    BaseCollectionTimeQuestModel::RefreshLastProgress();
    lastSeen = CountVariants();
}

void RadovevIrevQuestModel::Describe(TypeDescription<RadovevIrevQuestModel> type) {
    type.Base<BaseCollectionTimeQuestModel>().Mark(EventSettings().Has<List>("trackedVariants"));
}
void RadovevIrevSubQuestModel::Describe(TypeDescription<RadovevIrevSubQuestModel> type) {
    type.Base<BaseCollectionSubQuestModel>().Mark(EventSettings());
}
DESCRIBED_TYPE(RadovevIrevQuestModel, "Tarrowby.RadovevIrevQuestModel")
DESCRIBED_TYPE(RadovevIrevSubQuestModel, "Tarrowby.RadovevIrevSubQuestModel")

class RadovevIrevSubQuestTracking final : public BaseCollectionSubQuestTracking {
public:
    // The same id for every event, whatever model is passed in.
    std::string GetEventId(Norvex::IEventModel &) const override { return "SpecialPieces"; }
    static void Describe(TypeDescription<RadovevIrevSubQuestTracking> type) {
        type.Base<BaseCollectionSubQuestTracking>();
    }
};
DESCRIBED_TYPE(RadovevIrevSubQuestTracking, "Tarrowby.RadovevIrevSubQuestTracking")

}
