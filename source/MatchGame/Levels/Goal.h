#pragma once

#include "Engine/UI/Binding/OneShotAction.h"
#include "MatchGame/Board/NameId.h"

#include <algorithm>
#include <vector>

namespace MatchGame {

class Queue;

using Norvex::OneShotAction;

// Something that a level asks for. A copy counts on by itself and tells nobody.
class Goal {
public:
    virtual ~Goal() = default;

    virtual bool IsComplete() const = 0;
    // Called the first time it is found complete, with whether that was a success.
    OneShotAction<bool> onComplete;
};

// Several goals that are complete together. The last one to be completed completes the set, which then lets go of all
// its callbacks.
template <typename T>
class GoalSet : public Goal {
public:
    std::vector<T> &Goals() { return goals; }
    const std::vector<T> &Goals() const { return goals; }

    bool IsComplete() const override {
        return std::all_of(goals.begin(), goals.end(), [](const T &goal) { return goal.IsComplete(); });
    }
    void Dispose() {
        onComplete.Clear();
        for (T &goal : goals)
            goal.onComplete.Clear();
    }

protected:
    // A member has just become complete.
    void OnChildComplete(T &goal, bool success) {
        goal.onComplete.Invoke(success);
        if (!IsComplete())
            return;
        onComplete.Invoke(success);
        Dispose();
    }

    std::vector<T> goals;
};

// A number that a level counts towards: its moves down, its score up.
class IntGoal : public Goal {
public:
    // Which number it is. Views and commands go by this.
    Ref<DataAsset> bindingKey;

    IntGoal() = default;
    IntGoal(int32_t count, int32_t target, Ref<DataAsset> bindingKey = {})
        : bindingKey(std::move(bindingKey)), count(count), target(target) {}

    int32_t Count() const { return count; }
    // Listeners hear of the new value while the old one still stands.
    void SetCount(int32_t value);
    // Tells views through the queue instead.
    void SetCount(int32_t value, Queue &queue);
    int32_t Target() const { return target; }
    void SetTarget(int32_t value) { target = value; }
    bool IsComplete() const override { return count == target; }

    Signal<IntGoal, int32_t> onCountChanged;

    static void Describe(TypeDescription<IntGoal> type);

private:
    void Store(int32_t value);

    int32_t count = 0;
    int32_t target = 0;
};

// Authors a goal, from which others are made as copies.
template <typename T>
class GoalDefinitionOf : public NamedAsset {
public:
    T prototype;

    std::unique_ptr<T> CreateGoal(OneShotAction<bool>::Callback onComplete) const {
        auto goal = std::make_unique<T>(prototype);
        goal->onComplete.Set(std::move(onComplete));
        return goal;
    }
    static void Describe(TypeDescription<GoalDefinitionOf> type) {
        type.template Base<NamedAsset>().template Field<&GoalDefinitionOf::prototype>("prototype");
    }
};

}
