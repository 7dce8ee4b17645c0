/*
 * Sorts players into configured groups by money spent, time since the install and unlocked level.
 * ReadGroups() parses each entry into limits and data, hands the usable ones to add in the order
 * of the configuration, and logs the rest. Later, Holds() gathers the player's figures and
 * Evaluate() checks them against one group; TryGetGroup() takes the first match, so that order
 * decides.
 */
#include "Game/Player/Segmentation/UserSegmentedData.h"

#include "Game/Player/Stats.h"
#include "Game/Player/User.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/TimeFormat.h"

namespace Tarrowby {

using namespace Norvex;

static constexpr std::string_view invalidGroupId = "invalid";

static void ReportSegmentation(std::string_view message) { Services::GetLogger<UserSegmentation>().Error(message); }

// Reads the limits of a group. All of them are whole numbers, even the dollars.
static UserGroupLimits ReadGroupLimits(const ConfigReader &group) {
    // An entry without an id keeps this one, which ReadGroups() rejects.
    UserGroupLimits limits{std::string(invalidGroupId)};
    const auto limit = [&](std::string_view key) {
        // A missing key leaves -1, which Evaluate() treats as no limit.
        int32_t number = -1;
        group.ReadDefaulted(key, number);
        return number;
    };
    group.ReadDefaulted("id", limits.Id);
    limits.MaxLifetimeDollarsSpent = float(limit("maxLifetimeDollarsSpent"));
    limits.MinLifetimeDollarsSpent = float(limit("minLifetimeDollarsSpent"));
    limits.MaxAgeDays = limit("maxAgeDays");
    limits.MaxUnlockedLevel = limit("maxUnlockedLevel");
    return limits;
}

bool UserGroupLimits::Evaluate(const User &user, const Stats &stats, ISessions &sessions) const {
    const float dollars = stats.Purchase().LifetimeDollarsSpent();
    constexpr int64_t dayInSeconds = 86400;
    const int64_t age = TimeFormat::NowCached() - sessions.InstallDate();
    // A limit of 0 is still a limit: with MaxLifetimeDollarsSpent at 0, a player who has spent
    // anything is out. MaxAgeDays at 7 allows an age up to and including 7 * 86400 = 604800
    // seconds.
    return (MaxLifetimeDollarsSpent < 0 || dollars <= MaxLifetimeDollarsSpent) &&
           (MinLifetimeDollarsSpent < 0 || dollars >= MinLifetimeDollarsSpent) &&
           (MaxAgeDays < 0 || age <= MaxAgeDays * dayInSeconds) &&
           (MaxUnlockedLevel < 0 || user.UnlockedLevel() <= MaxUnlockedLevel);
}

void UserSegmentation::ReadGroups(const Value &value,
                                  const std::function<void(const UserGroupLimits &limits, const Value &data)> &add) {
    List groups;
    ConfigReader(value).Read("groups", groups);
    bool isAnyValid = false;
    for (const Value &entry : groups) {
        const ConfigReader group(entry);
        const UserGroupLimits limits = ReadGroupLimits(group);
        const Value *data = group.Find("data");
        // Tested before the reserved ID, so a group called None that has no data gets this
        // message.
        if (limits.Id == invalidGroupId || !data || data->IsNull()) {
            ReportSegmentation("User group with missing or invalid ID detected. This group will be discarded");
        } else if (limits.Id == UserGroupLimits::noneGroupId) {
            ReportSegmentation("User group with ID None detected. The group ID None is reserved, please choose a "
                               "different ID. This group will be considered invalid and discarded");
        } else {
            add(limits, *data);
            isAnyValid = true;
        }
    }
    // An empty list ends up here too, since no entry has set isAnyValid.
    if (!isAnyValid)
        ReportSegmentation("All user groups are missing or invalid");
}

bool UserSegmentation::Holds(const UserGroupLimits &limits, User &user) {
    return limits.Evaluate(user, *user.GetComponent<Stats>(), user.Sessions());
}

void UserSegmentation::ReportNoGroup() {
    ReportSegmentation("User did not fall into any valid group. Rewards may not be granted properly. Please ensure "
                       "that the last specified group has no requirements");
}

}
