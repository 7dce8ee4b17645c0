#include "Foundation/Describe.h"
#include "Game/EventKit/Badges/SharedEventBadge.h"
#include "Game/EventKit/EventSettings.h"
#include "Game/EventKit/Gem/StandardizedTasksGemModel.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"

namespace Tarrowby {

// A sample of a user event that is a row of tasks: each asks for some won levels, its "wins", and pays "coins".
class DoughEvent final : public StandardizedTasksGemModel<>, public IEventWithProgress {
public:
    void Initialize(UserEvent userEvent) override {
        StandardizedTasksGemModel::Initialize(std::move(userEvent));
        TerminationChecker = std::make_unique<GemTerminationControl>(*this);
    }
    static void Describe(TypeDescription<DoughEvent> type) {
        type.Base<BaseStandardizedGemModel>().Mark(EventSettings().Has<List>("tasks").Has<bool>("finalTaskRepeat"));
    }

    float Progress() const override { return float(Wins()) / float(TaskData<int32_t>("wins", 1)); }
    bool TaskWonInternal() const override { return Progress() >= 1; }
    bool TaskLostInternal() const override { return false; }
    Norvex::RewardModels TaskRewards(int32_t taskIndex, bool won, bool) const override {
        return won ? Norvex::RewardModels{{"Coins", TaskData<int32_t>(taskIndex, "coins", 0)}} : Norvex::RewardModels();
    }

protected:
    void OnStartTask() override { SetStateData("won", 0); }
    void OnPrepareForNextTask(bool) override { SetStateData("won", 0); }
    void AddEventListeners() override { handlers.Add<MatchGame::LevelPreWinEvent>(this, &DoughEvent::OnLevelWon); }

private:
    // The levels won for the current task. Wins on two devices are added up: content/events/README.md tells how.
    int32_t Wins() const { return GetStateData<int32_t>("won", 0); }
    void OnLevelWon() {
        if (TaskState() != EventTaskState::InProgress || !CanMakeProgressOnLevelWin())
            return;
        SetStateData("won", Wins() + 1);
        InvokeStateChanged();
    }
};
DESCRIBED_TYPE(DoughEvent, "Tarrowby.DoughEvent")

}
