#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"
#include "Foundation/Asset.h"

namespace Norvex {
class ISessions;
}

// A value of the configuration that differs by the kind of player. The first group whose limits a player meets counts,
// so the last one should have none:
//
//     {"groups": [{"id": "payers", "minLifetimeDollarsSpent": 1, "data": {...}}, {"id": "others", "data": {...}}]}
namespace Tarrowby {

class User;
class Stats;

// The limits for the players of a group. A player who is just at a limit belongs to the group; a negative limit is off.
struct UserGroupLimits {
    // Reserved for "no group".
    static constexpr std::string_view noneGroupId = "None";

    std::string Id;
    float MaxLifetimeDollarsSpent = -1;
    float MinLifetimeDollarsSpent = -1;
    int64_t MaxAgeDays = -1;
    int32_t MaxUnlockedLevel = -1;

    bool Evaluate(const User &user, const Stats &stats, Norvex::ISessions &sessions) const;
};

// The part of UserSegmentedData that doesn't depend on the value's class.
class UserSegmentation : public Norvex::IFromObject {
protected:
    // Calls add for each valid group, and logs the others.
    static void ReadGroups(const Value &value,
                           const std::function<void(const UserGroupLimits &limits, const Value &data)> &add);
    static bool Holds(const UserGroupLimits &limits, User &user);
    static void ReportNoGroup();
};

template <typename T>
class UserSegmentedData : public UserSegmentation {
public:
    struct UserGroup : UserGroupLimits {
        std::shared_ptr<T> Data;
    };

    // The groups of the configuration, without the invalid ones.
    std::vector<UserGroup> UserGroups;

    void FromObject(const Value &value) override {
        if (!value.IsDictionary())
            return;
        UserGroups.clear();
        ReadGroups(value, [&](const UserGroupLimits &limits, const Value &data) {
            const std::shared_ptr<T> instance = CreateInstance();
            instance->FromObject(data);
            UserGroups.push_back({limits, instance});
        });
    }

    // Null for a player who fits no group, which is logged as an error.
    const UserGroup *TryGetGroup(User &user) const {
        for (const UserGroup &group : UserGroups) {
            if (Holds(group, user))
                return &group;
        }
        ReportNoGroup();
        return nullptr;
    }
    const UserGroup *TryGetGroup(std::string_view groupId) const {
        const auto found = std::ranges::find(UserGroups, groupId, &UserGroup::Id);
        return found == UserGroups.end() ? nullptr : &*found;
    }

protected:
    virtual std::shared_ptr<T> CreateInstance() const = 0;
};

template <typename T>
class UserSegmentedNewData final : public UserSegmentedData<T> {
    std::shared_ptr<T> CreateInstance() const override { return std::make_shared<T>(); }
};

template <std::derived_from<DataAsset> T>
class UserSegmentedScriptableData final : public UserSegmentedData<T> {
    std::shared_ptr<T> CreateInstance() const override { return CreateAsset<T>(); }
};

template <typename T>
class UserSegmentedCustomData final : public UserSegmentedData<T> {
public:
    explicit UserSegmentedCustomData(std::function<std::shared_ptr<T>()> createInstance)
        : createInstance(std::move(createInstance)) {}

private:
    std::shared_ptr<T> CreateInstance() const override { return createInstance(); }

    std::function<std::shared_ptr<T>()> createInstance;
};

}
