#pragma once

#include "Game/EventKit/Quests/BaseTBQuestModel.h"
#include "Game/LiveEvents/GoldMedals/IGoldMedalQuestModel.h"

namespace Tarrowby {

class IGoldMedalData;

// The gold medals. A level that is won at the first attempt earns a medal; one that is lost or left has had its chance.
class GoldMedalQuestModel final : public BaseTBQuestModel, public IGoldMedalQuestModel {
public:
    // It has no end.
    int64_t TimeLeft() const override { return std::numeric_limits<int64_t>::max(); }
    bool CanMakeProgressOnLevelWin() const override;
    // For the card of the win.
    bool ShowGoldMedalCelebration() const;
    // The medal is told like every reward, but has no popup.
    void Reward(int32_t quantity);

    void OnLevelLoadComplete();
    void OnLevelWin();
    void OnLevelLose();

    static void Describe(TypeDescription<GoldMedalQuestModel> type);

protected:
    void AddEventListeners() override;

private:
    // Of the world that the player is in; none where that has no medals.
    IGoldMedalData *Medals() const;
    IGoldMedalData *CountedMedals() const { return IsActive() ? Medals() : nullptr; }
};

}
