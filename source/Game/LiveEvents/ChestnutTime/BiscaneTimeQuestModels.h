#pragma once

#include "Game/EventKit/Quests/CollectionQuestModels.h"

namespace Tarrowby {

// Chestnut Time: the season's pieces fall into every level, and lost levels may count too.
class BiscaneTimeQuestModel : public BaseCollectionTimeQuestModel, public ICanProgressOnLoss {
public:
    bool CanProgressOnLoss() const override { return ConfigData<bool>("progressOnLoss", false); }
    bool IsActive() const override { return BaseCollectionTimeQuestModel::IsActive() && ThemeIsReady(); }
    // True once the pictures of the event's theme are loaded, or if the event needs none.
    bool ThemeIsReady() const;

    static void Describe(TypeDescription<BiscaneTimeQuestModel> type);

private:
    bool requireTheme = false;
};

class BiscaneTimeSubQuestModel : public BaseCollectionSubQuestModel {
public:
    static void Describe(TypeDescription<BiscaneTimeSubQuestModel> type);
};

}
