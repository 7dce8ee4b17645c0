#include "Foundation/Describe.h"
#include "Game/EventKit/EventSettings.h"
#include "Game/EventKit/Quests/StandardizedTasksQuestModel.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"

namespace Tarrowby {

// A sample of a quest that is a row of tasks: each asks for some levels won in a row, its "wins", and pays "coins".
class MuffinEvent final : public StandardizedTasksQuestModel {
public:
    void Initialize(const std::string &id, gs::quest::QuestManager &questManager,
                    Norvex::QuestModelManager &questModelManager) override {
        StandardizedTasksQuestModel::Initialize(id, questManager, questModelManager);
        TerminationChecker = std::make_unique<QuestTerminationControl>(*this);
        if (IsActive())
            TerminationChecker->CheckTermination();
    }
    // Each occurrence begins with the first task.
    void Activate() override {
        StandardizedTasksQuestModel::Activate();
        ResetEvent();
        TerminationChecker->CheckTermination();
    }
    static void Describe(TypeDescription<MuffinEvent> type) {
        type.Base<StandardizedTasksQuestModel>().Mark(EventSettings());
    }

    float Progress() const override { return float(Wins()) / float(TaskData<int32_t>("wins", 1)); }
    bool TaskWonInternal() const override { return Progress() >= 1; }
    bool TaskLostInternal() const override { return false; }
    Norvex::RewardModels TaskRewards(int32_t taskIndex, bool won, bool) const override {
        return won ? Norvex::RewardModels{{"Coins", TaskData<int32_t>(taskIndex, "coins", 0)}} : Norvex::RewardModels();
    }

    bool CanMakeProgressOnLevelWin() const override {
        return TaskState() == EventTaskState::InProgress && StandardizedTasksQuestModel::CanMakeProgressOnLevelWin();
    }
    bool WillLoseProgressOnLoss() const override { return Wins() > 0 && CanMakeProgressOnLevelWin(); }

protected:
    void OnStartTask() override { SetStateData("won", 0); }
    void OnPrepareForNextTask(bool) override { SetStateData("won", 0); }
    void AddEventListeners() override {
        StandardizedTasksQuestModel::AddEventListeners();
        handlers.Add<MatchGame::LevelPreWinEvent>(this, &MuffinEvent::OnLevelWon);
        handlers.Add<MatchGame::LevelLoseEvent>(this, &MuffinEvent::OnLevelLost);
        handlers.Add<MatchGame::LevelQuitEvent>(this, &MuffinEvent::OnLevelLost);
    }

private:
    // Values with "won" in their names count as progress. Of the states on two devices, the one with more progress
    // stays (content/events/README.md).
    int32_t Wins() const { return GetStateData<int32_t>("won", 0); }
    void SetWins(int32_t wins) {
        SetStateData("won", wins);
        InvokeStateChanged();
    }
    void OnLevelWon() {
        if (CanMakeProgressOnLevelWin())
            SetWins(Wins() + 1);
    }
    void OnLevelLost() {
        if (WillLoseProgressOnLoss())
            SetWins(0);
    }
};
DESCRIBED_TYPE(MuffinEvent, "Tarrowby.MuffinEvent")

}
