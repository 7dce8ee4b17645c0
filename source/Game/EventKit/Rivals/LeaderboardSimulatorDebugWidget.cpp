/*
 * Builds a debug page for a race: a header, the player's rank, the time of the last update, two
 * buttons and a part for each rival. The values are read through callbacks, and rank and time show
 * "N/A" until the quest has begun. Both buttons go through one helper that acts, redraws and then
 * raises the signal. Rivals are looked up by index through BotAt, which also ends the loop that
 * lists them.
 */
#include "Game/EventKit/Rivals/LeaderboardSimulatorDebugWidget.h"

#include "Game/EventKit/Rivals/LeaderboardBots.h"
#include "Game/EventKit/Rivals/RivalTools.h"

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

using AnyBot = AbstractLeaderboardBot;
using Shadow = PlayerShadowLeaderboardBot;

void LeaderboardSimulatorDebugWidget::BindOrGenerateUI(DebugForm &page) {
    rows = page;
    page.Text([this] { return QuestModel() ? HeaderText() : HeaderTextQuestNotFound(); }, {.name = "headerText"});
    page.Text("Current Rank: {0}", [this] { return HasBegun() ? ToText(PlayerLeaderboardRank()) : "N/A"; });
    page.Text("Updated At: {0}", [this] { return HasBegun() ? ToText(LeaderboardUpdatedAtTimestamp()) : "N/A"; });
    // Without a quest nothing happens and no signal is raised. Listeners are told last, when both
    // the race and this view are up to date.
    const auto change = [this](const Action &action) {
        if (!QuestModel())
            return;
        action();
        UpdateView();
        onLeaderboardUpdate.Raise();
    };
    page.Button("Update Leaderboard", [=, this] { change([this] { UpdateLeaderboard(); }); });
    const auto time = page.Row();
    const DebugRow minutes = time.Number("Minutes", 30, {.name = "timeInputField"});
    // The cast comes before the product, so only whole minutes count: 30 passes 1800 seconds.
    time.Button("Pass", [=, this] { change([=, this] { PassTime(int64_t(minutes.Number()) * 60); }); });
    bots = page.Part([this](const DebugForm &part) { AddBots(part); }, "leaderboardContent");
    FollowQuest(page, [this] { return QuestModel(); }, [this] { UpdateView(); });
}

void LeaderboardSimulatorDebugWidget::UpdateView() const {
    rows.Refresh();
    // The rivals' part is built again rather than refreshed, since the number and kinds of bots
    // may have changed.
    bots.Rebuild();
}

bool LeaderboardSimulatorDebugWidget::HasBegun() const {
    const Norvex::IQuestModel *const quest = QuestModel();
    return quest && quest->State() > Norvex::QuestModelState::Available;
}

void LeaderboardSimulatorDebugWidget::PassTime(int64_t seconds) const {
    // Rivals not derived from AbstractLeaderboardBot are skipped, as they have no such debug call.
    for (const std::shared_ptr<ILeaderboardBot> &rival : GetLeaderboardBots())
        if (auto *bot = dynamic_cast<AnyBot *>(rival.get()))
            bot->DebugPassTime(seconds, Goal(), AnyBot::maxScoreLimit);
}

// --- Rivals ---

ILeaderboardBot *LeaderboardSimulatorDebugWidget::BotAt(size_t index) const {
    // HasBegun is tested first, so the bots are not asked for while there is no quest.
    return HasBegun() && index < GetLeaderboardBots().size() ? GetLeaderboardBots()[index].get() : nullptr;
}

void LeaderboardSimulatorDebugWidget::AddBots(const DebugForm &part) const {
    for (size_t i = 0; BotAt(i); ++i)
        AddBot(part, i);
}

void LeaderboardSimulatorDebugWidget::AddBot(const DebugForm &part, size_t index) const {
    // Looks the bot up on each call instead of holding a pointer, which would dangle once a reset
    // replaces the bots. It gives null if the bot is gone or of another kind.
    const auto find = [this, index] { return dynamic_cast<Shadow *>(BotAt(index)); };
    if (!find()) {
        part.Text(BotAt(index)->GetStateString());
        return;
    }
    const auto bot = part.AddChildBox(Format("playerShadowBot (#{0})", index + 1)).Of<Shadow>(find);
    AddFormattedNumber(bot, "Score", "F", &Shadow::Score, [this](Shadow &rival, float score) {
        rival.DebugSetScore(score, Goal(), AnyBot::maxScoreLimit);
    });
    bot.Number("Seconds left", &Shadow::SecondsLeft, &Shadow::DebugSetSecondsLeft);
    // Shown per minute but kept per second: an input of 3 is stored as 0.05.
    AddFormattedNumber(
        bot, "Points per minute", "0.0000", [](const Shadow &rival) { return rival.PointsPerSecond() * 60; },
        [](Shadow &rival, float points) { rival.DebugSetPointsPerSecond(points / 60); });
    bot.Switch("Waits for the player", &Shadow::CeilingActive, &Shadow::DebugSetCeilingActive);
    const auto floor = bot.Row();
    floor.Text("FloorL: {0}", &Shadow::FloorLevelsCompleted);
    floor.Text("FloorS: {0}", &Shadow::FloorTimeSeconds);
    floor.Text("SessInd: {0}", &Shadow::SessionIndex);
}

void LeaderboardSimulatorDebugWidget::Describe(TypeDescription<LeaderboardSimulatorDebugWidget> type) {
    type.Base<AbstractCanvasTool>().Abstract();
}
DESCRIBED_TYPE(LeaderboardSimulatorDebugWidget, "Tarrowby.LeaderboardSimulatorDebugWidget")

}
