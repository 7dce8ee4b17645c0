#pragma once

#include "Game/EventKit/Rivals/ILeaderboardSimulator.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

namespace Norvex {
class IQuestModel;
}

namespace Tarrowby {

// A testers' tool for a race against simulated rivals. It shows their scores, and can have time pass for them.
class LeaderboardSimulatorDebugWidget : public AbstractCanvasTool {
public:
    void BindOrGenerateUI(DebugForm &page) final;
    // Called by other tools when they have changed the race.
    void UpdateView() const;

    // Raised when a button has changed the leaderboard.
    Signal<LeaderboardSimulatorDebugWidget> onLeaderboardUpdate;

    static void Describe(TypeDescription<LeaderboardSimulatorDebugWidget> type);

protected:
    // Null while there is no such race; then only HeaderTextQuestNotFound is called.
    virtual const Norvex::IQuestModel *QuestModel() const = 0;
    virtual std::string HeaderTextQuestNotFound() const = 0;
    virtual std::string HeaderText() const = 0;
    virtual void UpdateLeaderboard() const = 0;
    virtual const ILeaderboardSimulator::Bots &GetLeaderboardBots() const = 0;
    // Counted from 1.
    virtual int32_t PlayerLeaderboardRank() const = 0;
    virtual int32_t Goal() const = 0;
    // In Unix seconds.
    virtual int64_t LeaderboardUpdatedAtTimestamp() const = 0;

private:
    bool HasBegun() const;
    // Null if there is no such bot.
    ILeaderboardBot *BotAt(size_t index) const;
    void AddBots(const DebugForm &part) const;
    void AddBot(const DebugForm &part, size_t index) const;
    void PassTime(int64_t seconds) const;

    DebugForm rows;
    DebugPart bots;
};

}
