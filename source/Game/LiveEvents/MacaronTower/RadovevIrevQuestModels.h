#pragma once

#include "Game/EventKit/Quests/CollectionQuestModels.h"

#include <map>

namespace Tarrowby {

// The macaron tower: pieces in several colours, of which the popup counts each.
class RadovevIrevQuestModel : public BaseCollectionTimeQuestModel {
public:
    using VariantCounts = std::map<std::string, int64_t>;

    std::vector<std::string> TrackedVariants() const;
    // What the player has gathered of each since he last saw the progress.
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
