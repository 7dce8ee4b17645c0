#pragma once

#include "Game/Achievements/IAchievementModel.h"
#include "Game/Achievements/IAchievementState.h"

#include "Engine/Services/BusHandlers.h"

#include <functional>
#include <map>

namespace Tarrowby {

// Knows which achievements the configuration has started, gives each its record in the player's state, and sends an
// event when one starts, changes or ends. Only one achievement of each name runs at a time. Nothing here calls
// User::ApplyChanges.
class AchievementService final : public Target {
public:
    using Model = std::shared_ptr<IAchievementModel>;
    using StateData = IAchievementState::Item;

    explicit AchievementService(IAchievementState &state);
    static void Describe(TypeDescription<AchievementService> type);

    // Starts the achievement, or updates it if it is running. Never starts a second one of the same name.
    void Add(const Model &model);
    void Remove(std::string_view id);
    // Ends the achievement if it has been started. Sends an AchievementEndedEvent in any case, unless another
    // achievement of the same name is running.
    void Remove(const Model &model);

    // The started achievements, in the order of their start, each as it was last updated.
    const std::vector<Model> &Config() const { return config; }
    IAchievementState &State() const { return state; }

    // The first running achievement with this name, or null.
    Model GetActive(std::string_view name) const;
    std::vector<Model> GetActive(const std::function<bool(const IAchievementModel &)> &fits = {}) const;
    bool IsActive(std::string_view name) const { return GetActive(name) != nullptr; }

    // The first record with this id, or null.
    StateData FindState(std::string_view id) const;
    StateData GetState(std::string_view id) const { return FindState(id); }
    std::vector<StateData> FindStates(std::string_view id) const;
    std::vector<StateData> FindStates(const std::function<bool(const IAchievementStateData &)> &fits = {}) const;

    // Whether the model has an id and a name.
    static bool IsValid(const IAchievementModel *model);

    static void DispatchStarted(const Model &model);
    static void DispatchUpdated(const Model &model);
    static void DispatchFinished(const Model &model);

    std::map<std::string, std::vector<Model>> GetConfigGroupedByName() const;
    std::map<std::string, std::vector<StateData>> GetAllGroupedByName() const;

private:
    void EnsureState(const IAchievementModel &model);
    void OnStateBeginLoad();
    void RestartAll();

    IAchievementState &state;
    std::vector<Model> config;
    Norvex::BusHandlers handlers;
};

}
