#pragma once

#include "Game/EventKit/Quests/CollectionQuestModels.h"

#include <map>

namespace Tarrowby {

// The macaron tower: the player collects pieces in several colours, which the popup counts separately.
class RadovevIrevQuestModel : public BaseCollectionTimeQuestModel {
public:
    using VariantCounts = std::map<std::string, int64_t>;

    std::vector<std::string> TrackedVariants() const;
    // The number of pieces of each colour that were collected since the player last saw the progress.
    VariantCounts CollectedVariants() const;
    void RefreshLastProgress() override;

    static void Describe(TypeDescription<RadovevIrevQuestModel> type);

private:
    VariantCounts CountVariants() const;

    VariantCounts lastSeen;
};

class RadovevIrevSubQuestModel : public BaseCollectionSubQuestModel {
public:
    static void Describe(TypeDescription<RadovevIrevSubQuestModel> type);
};

}
