#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Types.h"
#include "Foundation/Value.h"

#include <vector>

namespace gs::quest {

// The key of a quest's state in its record, and the state's values.
struct QuestState {
    static constexpr std::string_view stateStr = "state";

    static constexpr int32_t Locked = 0;
    static constexpr int32_t Available = 1;
    static constexpr int32_t InProgress = 2;
    // The requirements are met, and the quest waits for CompleteManualQuest.
    static constexpr int32_t AbleToComplete = 3;
    static constexpr int32_t Completed = 4;
    static constexpr int32_t RewardsGranted = 5;
    static constexpr int32_t Expired = 6;
};

// Each event sets one of these fields.
struct QuestEventArgs {
    std::string Id = {};
    std::vector<std::string> IdList = {};
    Dictionary QuestObj = nullptr;
};

// Keeps the quests of the live configuration (content/backend/README.md has their form), with a record for each under
// "quests" in the player's state. No quest moves on by itself: the owner runs the checks, activates quests, takes the
// rewards, and resets quests that are to come again.
//
//     Locked -> Available -> InProgress -> (AbleToComplete) -> Completed -> RewardsGranted
//                                 `-> Expired
//
// A call throws if it uses a broken definition, such as one with an expression that doesn't compile.
class QuestManager {
public:
    virtual ~QuestManager() = default;

    // Evaluates the quest's variables and starts the quest, if it is Available or AbleToComplete. A quest that is
    // played in another game starts only once the player's state in that game has been fetched.
    virtual bool ActivateQuest(const std::string &id) = 0;

    // Runs the checks for completion, expiry, unlock and revert, in this order.
    virtual void RunChecks() = 0;
    virtual void RunUnlockRequirementsCheck() = 0;
    virtual void RunCompletionRequirementsCheck() = 0;
    virtual void RunExpireRequirementsCheck() = 0;
    // Sets quests back from AbleToComplete to InProgress if their requirements no longer hold.
    virtual void RunRevertCompletionCheck() = 0;
    // Raised with the quest's Id, within the call that changes the state.
    Signal<QuestManager, const QuestEventArgs &> OnQuestStateChanged;

    // GetQuestConfig and GetQuestState return the dictionaries themselves, not copies; null if there are none.
    virtual Dictionary GetQuestConfig(const std::string &id) = 0;
    virtual Dictionary GetQuestState(const std::string &id) = 0;
    // The records in that state, by id.
    virtual Dictionary GetQuestStates(int32_t state) = 0;
    // The rewards of a Completed quest, returned only once: {"type", "amount", "data"} by the reward's key. Otherwise
    // null.
    virtual Dictionary GetReward(const std::string &id) = 0;
    // Returns {"label", "progress"} by the requirement's name. The progress is in percent.
    virtual Dictionary GetProgress(const std::string &id) = 0;
    // Also true after the rewards have been taken.
    virtual bool IsCompleted(const std::string &id) = 0;

    // Sets the quest and its subquests back to Locked.
    virtual void ResetQuest(const std::string &id) = 0;
    virtual bool CompleteManualQuest(const std::string &id) = 0;
    virtual bool ForceComplete(const std::string &id) = 0;
    // Returns the milliseconds until the quest's variable "expiresAt", or -1 if it has none.
    virtual int64_t GetTimeToExpiration(const std::string &id) = 0;
    // The next check expands the quest's recurrence rule again.
    virtual void RemoveRecurrenceCacheEntry(const std::string &id) = 0;

protected:
    void RaiseStateChanged(const std::string &id) const { OnQuestStateChanged.Raise({.Id = id}); }
};

class NullQuestManager final : public QuestManager {
public:
    bool ActivateQuest(const std::string &) override { return false; }
    void RunChecks() override {}
    void RunUnlockRequirementsCheck() override {}
    void RunCompletionRequirementsCheck() override {}
    void RunExpireRequirementsCheck() override {}
    void RunRevertCompletionCheck() override {}
    Dictionary GetQuestConfig(const std::string &) override { return nullptr; }
    Dictionary GetQuestState(const std::string &) override { return nullptr; }
    Dictionary GetQuestStates(int32_t) override { return nullptr; }
    Dictionary GetReward(const std::string &) override { return nullptr; }
    Dictionary GetProgress(const std::string &) override { return nullptr; }
    bool IsCompleted(const std::string &) override { return false; }
    void ResetQuest(const std::string &) override {}
    bool CompleteManualQuest(const std::string &) override { return false; }
    bool ForceComplete(const std::string &) override { return false; }
    int64_t GetTimeToExpiration(const std::string &) override { return 0; }
    void RemoveRecurrenceCacheEntry(const std::string &) override {}

    static void Describe(TypeDescription<NullQuestManager> type);
};

}
