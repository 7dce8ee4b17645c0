#pragma once

#include "Game/EventKit/Rivals/ILeaderboardSimulator.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

namespace Norvex {
class IQuestModel;
}

namespace Tarrowby {

// A tool of the canvas for a race against simulated rivals: how they stand, and how they will after some time.
class LeaderboardSimulatorDebugWidget : public AbstractCanvasTool {
public:
    void BindOrGenerateUI(DebugForm &page) final;
    // For other tools, when they have changed the race.
    void UpdateView() const;

    // A button has changed the leaderboard.
    Signal<LeaderboardSimulatorDebugWidget> onLeaderboardUpdate;

    static void Describe(TypeDescription<LeaderboardSimulatorDebugWidget> type);

protected:
    // None while there is no such race; then only HeaderTextQuestNotFound is asked.
    virtual const Norvex::IQuestModel *QuestModel() const = 0;
    virtual std::string HeaderTextQuestNotFound() const = 0;
    virtual std::string HeaderText() const = 0;
    virtual void UpdateLeaderboard() const = 0;
    virtual const ILeaderboardSimulator::Bots &GetLeaderboardBots() const = 0;
    // From 1.
    virtual int32_t PlayerLeaderboardRank() const = 0;
    virtual int32_t Goal() const = 0;
    // In Unix seconds.
    virtual int64_t LeaderboardUpdatedAtTimestamp() const = 0;

private:
    bool HasBegun() const;
    // None where there is no such bot.
    ILeaderboardBot *BotAt(size_t index) const;
    void AddBots(const DebugForm &part) const;
    void AddBot(const DebugForm &part, size_t index) const;
    void PassTime(int64_t seconds) const;

    DebugForm rows;
    DebugPart bots;
};

}
