/*
 * Feeds the rival simulator's debug widget from the sprint's model, which Sprint() looks up anew
 * on each call, so no pointer is kept here. QuestModel() hands the pointer on as found; the other
 * methods dereference it and need a model to exist.
 */
#include "Game/LiveEvents/SugarSprint/VazedUreradV2LeaderboardDebugWidget.h"

#include "Game/LiveEvents/SugarSprint/VazedUreradV2QuestModel.h"

namespace Tarrowby {

using Widget = VazedUreradV2LeaderboardDebugWidget;

static VazedUreradV2QuestModel *Sprint() { return FindFeature<VazedUreradV2QuestModel>(); }

const Norvex::IQuestModel *Widget::QuestModel() const { return Sprint(); }
// Zero means no new points for the player, so the model ignores the call unless its state is
// fresh.
void Widget::UpdateLeaderboard() const { Sprint()->UpdateLeaderboard(0); }
const ILeaderboardSimulator::Bots &Widget::GetLeaderboardBots() const { return Sprint()->GetLeaderboardBots(); }
int32_t Widget::PlayerLeaderboardRank() const { return Sprint()->GetPlayerLeaderboardRank(0); }
int32_t Widget::Goal() const { return Sprint()->Goal(); }
int64_t Widget::LeaderboardUpdatedAtTimestamp() const { return Sprint()->LeaderboardUpdatedAtTimestamp(); }

void Widget::Describe(TypeDescription<VazedUreradV2LeaderboardDebugWidget> type) {
    type.Base<LeaderboardSimulatorDebugWidget>();
}
DESCRIBED_TYPE(VazedUreradV2LeaderboardDebugWidget, "Tarrowby.VazedUreradV2LeaderboardDebugWidget")

}
