#pragma once

#include "Game/Player/StateComponent.h"

#include "Engine/LiveEvents/ITimeboxService.h"
#include "Engine/Rewards/RewardSource.h"

#include <vector>

namespace Tarrowby {

// Time that was added before the servers' time was known.
struct EarlyTime {
    // When the added time starts, in Unix seconds. `begins` comes from the device's clock, which may be wrong; `after`
    // is the earliest possible start.
    int64_t begins, after;
    int64_t duration;
};

// The record of one timebox, which is created if it is missing.
class TimeboxData final : public Norvex::ITimeboxEventModel {
public:
    TimeboxData(const Dictionary &timeboxes, std::string id);

    std::string Id() const override { return source.id; }
    STORED_OVERRIDE(EndTime, "endTime", int64_t, 0, WriteBack);
    Dictionary Data() const override;
    void SetData(const Dictionary &data) override { record.Set("data", data); }

    int64_t TimeLeft() const override;
    bool IsActive() const override { return TimeLeft() > 0; }
    bool IsExpired() const override { return EndTime() > 0 && !IsActive(); }
    void Reset();
    // Returns and removes the times that were added before the servers' time was known. Empty if the end time has
    // changed since, such as by another device.
    std::vector<EarlyTime> TakeEarly();
    void SetEarly(const std::vector<EarlyTime> &additions);

    Norvex::IRewardSource *RewardSource() override { return &source; }

    const std::vector<Owned<DataAsset>> &Components() const override { return NoComponents(); }

private:
    struct Source final : Norvex::IRewardSource {
        explicit Source(std::string id) : id(std::move(id)) {}
        std::optional<std::string> Id() const override { return id; }
        std::optional<std::string> DisplayName() const override { return {}; }
        std::string Context() const override { return {}; }

        std::string id;
    };

    const Dictionary &StateData() const { return record; }

    Source source;
    Dictionary record;
};

// The player's timers by their ids. Announces every change, but leaves it to the caller to save it. Features use
// ITimeboxService.
class Timebox final : public StateComponent {
public:
    using Model = Norvex::ITimeboxService::Timebox;

    static constexpr std::string_view TIMEBOX = "timebox";
    // Keys of a record's data: when time was last granted, and how much.
    static constexpr std::string_view START_TIME = "s";
    static constexpr std::string_view INITIAL_DURATION = "d";
    // Marks time that is added again, since it passed before the player saw the reward. It doesn't count as a new
    // grant.
    static constexpr std::string_view GIVEN_BACK = "givenBack";

    Timebox() : StateComponent(std::string(TIMEBOX)) {}

    Model Get(std::string_view id) const;
    std::vector<Model> GetAll() const;
    // Starts the timebox, or makes a running one last longer.
    Model Add(const Norvex::TimeboxEventConfig &config) const;
    // Removes the end time and the data. The record itself stays.
    void Remove(std::string_view id) const;

    void UpdateStateDictionary(const Dictionary &state) override;
};

}
