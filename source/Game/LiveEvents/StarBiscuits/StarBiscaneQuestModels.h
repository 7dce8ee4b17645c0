#pragma once

#include "Game/EventKit/Quests/CollectionQuestModels.h"
#include "Game/LiveEvents/StarBiscuits/IStarBiscaneQuestModel.h"

namespace Tarrowby {

// The Star Biscuits: stars that are earned in levels fill boxes of biscuits, one after the other.
class StarBiscaneQuestModel : public BaseCollectionMainQuestModel,
                              public virtual IStarBiscaneQuestModel,
                              public IEventFTUE {
public:
    // Saved outside the event's variables, which are lost when it begins anew.
    bool HasShownFTUE() const override;
    void SetHasShownFTUE(bool has) override;

    static void Describe(TypeDescription<StarBiscaneQuestModel> type);
};

// One box. If it asks for fewer stars than it has places, the other places are filled from the start.
class StarBiscaneSubQuestModel : public BaseCollectionSubQuestModel {
public:
    static constexpr int32_t MAX_CAPACITY = 16;

    int32_t InitialStars() const { return std::max(MAX_CAPACITY - Amount(), 0); }
    int32_t CurrentStars() const { return PiecesAt(Progress()); }
    int32_t CurrentStarsWithInitial() const { return CurrentStars() + InitialStars(); }
    // The stars in the box when the player last looked at it.
    int32_t PreviousStars() const { return PiecesAt(LastProgress()); }
    int32_t PreviousStarsWithInitial() const { return PreviousStars() + InitialStars(); }

    static void Describe(TypeDescription<StarBiscaneSubQuestModel> type);
};

}
