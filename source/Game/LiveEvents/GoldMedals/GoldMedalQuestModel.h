#pragma once

#include "Game/EventKit/Quests/BaseTBQuestModel.h"
#include "Game/LiveEvents/GoldMedals/IGoldMedalQuestModel.h"

namespace Tarrowby {

class IGoldMedalData;

// The gold medals. A level that is won at the first attempt earns a medal. A level that was lost or left can't earn one
// any more.
class GoldMedalQuestModel final : public BaseTBQuestModel, public IGoldMedalQuestModel {
public:
    // The event has no end.
    int64_t TimeLeft() const override { return std::numeric_limits<int64_t>::max(); }
    bool CanMakeProgressOnLevelWin() const override;
    // Whether the celebration of the win includes a medal.
    bool ShowGoldMedalCelebration() const;
    // Pays the medal like every reward, but without a popup.
    void Reward(int32_t quantity);

    void OnLevelLoadComplete();
    void OnLevelWin();
    void OnLevelLose();

    static void Describe(TypeDescription<GoldMedalQuestModel> type);

protected:
    void AddEventListeners() override;

private:
    // The medals of the player's current world; null if that world has none.
    IGoldMedalData *Medals() const;
    IGoldMedalData *CountedMedals() const { return IsActive() ? Medals() : nullptr; }
};

}
