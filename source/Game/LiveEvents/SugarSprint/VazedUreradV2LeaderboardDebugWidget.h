/*
 * Fills in the shared debug widget for simulated rivals with the sprint's titles and with getters
 * that read its model, which is only forward-declared here to keep it out of this header.
 */
#pragma once

#include "Game/EventKit/Rivals/LeaderboardSimulatorDebugWidget.h"

namespace Tarrowby {

class VazedUreradV2QuestModel;

// Lets testers watch and change the sugar sprint's simulated rivals.
class VazedUreradV2LeaderboardDebugWidget final : public LeaderboardSimulatorDebugWidget {
public:
    static void Describe(TypeDescription<VazedUreradV2LeaderboardDebugWidget> type);

protected:
    const Norvex::IQuestModel *QuestModel() const override;
    std::string HeaderTextQuestNotFound() const override { return "Vazed Urerad V2 NOT FOUND"; }
    std::string HeaderText() const override { return "Vazed Urerad V2 Leaderboard"; }
    // Const for the widget alone: the call does move the model's rivals.
    void UpdateLeaderboard() const override;
    const ILeaderboardSimulator::Bots &GetLeaderboardBots() const override;
    int32_t PlayerLeaderboardRank() const override;
    int32_t Goal() const override;
    int64_t LeaderboardUpdatedAtTimestamp() const override;
};

}
