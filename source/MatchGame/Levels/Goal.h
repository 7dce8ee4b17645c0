#pragma once

#include "Engine/UI/Binding/OneShotAction.h"
#include "Foundation/Errors.h"
#include "MatchGame/Board/NameId.h"

#include <algorithm>
#include <vector>

namespace MatchGame {

class Queue;

using Norvex::OneShotAction;

// Something that a level asks for. A copy goes on from the same count, but notifies nobody.
class Goal {
public:
    Goal() = default;
    Goal(const Goal &other) : goalDefinition(other.goalDefinition) {}
    Goal &operator=(const Goal &other);
    virtual ~Goal() = default;

    virtual bool IsComplete() const = 0;
    // Reports the end to the callback, and to the set that the goal belongs to.
    void Complete(bool success);
    virtual void Dispose() { onComplete.Clear(); }

    // Called once, when the goal is complete, with the `success` that Complete was given.
    OneShotAction<bool> onComplete;
    // The asset from which the goal was made, if any.
    const DataAsset *goalDefinition = nullptr;

protected:
    void Adopt(Goal &member) { member.set = this; }

private:
    void OnChildComplete(bool success);

    Goal *set = nullptr;
};

// A set of goals, complete once all of them are. It then calls its callback, and removes all callbacks, the goals' too.
template <typename T>
class GoalSet : public Goal {
public:
    GoalSet() = default;
    GoalSet(const GoalSet &other) : Goal(other), goals(other.goals) { AdoptAll(); }
    GoalSet &operator=(const GoalSet &other) {
        Goal::operator=(other);
        goals = other.goals;
        AdoptAll();
        return *this;
    }

    // The set's goals. After adding some to this list, call the function again, so that they report to the set.
    std::vector<T> &Goals() {
        AdoptAll();
        return goals;
    }
    const std::vector<T> &Goals() const { return goals; }
    // A negative index is the end.
    void Insert(const T &goal, int32_t index = -1) {
        if (index > std::ssize(goals))
            throw OutOfRangeError("A goal cannot be inserted behind the end of its set");
        goals.insert(index < 0 ? goals.end() : goals.begin() + index, goal);
        AdoptAll();
    }
    // Whether a member was made from the same definition.
    virtual bool Contains(const T &goal) const {
        return std::ranges::any_of(goals,
                                   [&](const T &member) { return member.goalDefinition == goal.goalDefinition; });
    }

    bool IsComplete() const override {
        return std::all_of(goals.begin(), goals.end(), [](const T &goal) { return goal.IsComplete(); });
    }
    void Dispose() override {
        Goal::Dispose();
        for (T &goal : goals)
            goal.Dispose();
    }

protected:
    std::vector<T> goals;

private:
    void AdoptAll() {
        for (T &goal : goals)
            Adopt(goal);
    }
};

// A goal that is complete when its count reaches the target. Moves are counted down, the score up.
class IntGoal : public Goal {
public:
    // Identifies the number for views and commands.
    Ref<DataAsset> bindingKey;

    IntGoal() = default;
    IntGoal(int32_t count, int32_t target, Ref<DataAsset> bindingKey = {})
        : bindingKey(std::move(bindingKey)), count(count), target(target) {}

    int32_t Count() const { return count; }
    // Calls the listeners with the new value. Until they have been called, Count returns the old one.
    void SetCount(int32_t value);
    // Like the other SetCount, but notifies views through the queue instead of calling the listeners.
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

// An asset that defines a goal. CreateGoal returns a copy of its prototype.
template <typename T>
class GoalDefinitionOf : public NamedAsset {
public:
    T prototype;

    std::unique_ptr<T> CreateGoal(OneShotAction<bool>::Callback onComplete) const {
        auto goal = std::make_unique<T>(prototype);
        goal->goalDefinition = this;
        goal->onComplete.Set(std::move(onComplete));
        return goal;
    }
    static void Describe(TypeDescription<GoalDefinitionOf> type) {
        type.template Base<NamedAsset>().template Field<&GoalDefinitionOf::prototype>("prototype");
    }
};

}
