#pragma once

#include "GemSdk/GemEvent.h"

#include <filesystem>
#include <map>

namespace Kelvane::CommonSdk {
template <typename T>
class IFuture;
}

// A player's copy of a live event.
namespace Kelvane::GemSdk {

enum class GemUserEventState : int32_t { Upcoming, Ready, AwaitingGroup, InProgress, Completed, Rewarded };

struct GemUserEventReward {
    // Missing until the reward is earned.
    GemTime AwardedAt;
    bool Claimed = false;
    GemTime ClaimedAt;

    static void Describe(TypeDescription<GemUserEventReward> type);
};

struct GemUserEventPvpUser {
    Dictionary Data{nullptr};
    Shared<ScoreMap> Scores;

    template <typename T>
    T GetData() const {
        return ReadData<T>(Data);
    }

    static void Describe(TypeDescription<GemUserEventPvpUser> type);
};

struct GemUserEventPvpGroup {
    // The keys are the ids of the players.
    OrderedMap<GemUserEventPvpUser> Users;

    static void Describe(TypeDescription<GemUserEventPvpGroup> type);
};

struct GemUserEventPvp {
    // The player's place, counted from 1. Missing until the event is over.
    std::optional<int32_t> FinalPosition;
    std::string BucketId;
    // The player's own group.
    std::string GroupId;
    OrderedMap<GemUserEventPvpGroup> Groups;

    // Returns null if the player has no group.
    const GemUserEventPvpGroup *GetUserGroup() const { return Groups.Find(GroupId); }

    static void Describe(TypeDescription<GemUserEventPvp> type);
};

struct GemUserEvent;
using GemUserEventPtr = std::shared_ptr<GemUserEvent>;
using GemUserEventFuture = std::shared_ptr<CommonSdk::IFuture<GemUserEventPtr>>;

// A live event as one player has it. Functions such as Start() change this object at once, but their futures may give
// another one, such as the service's copy.
struct GemUserEvent final : std::enable_shared_from_this<GemUserEvent> {
    GemUserEvent() = default;

    using RewardMap = OrderedMap<GemUserEventReward>;

    // The key under which the event's data may hold rewards that take the place of the definition's.
    static constexpr std::string_view REWARDS = "rewards";

    // The definition's id. Several of a player's events may have it.
    std::string Id;
    std::string Uuid;
    GemUserEventState State = GemUserEventState::Upcoming;
    Shared<ScoreMap> Scores = std::make_shared<ScoreMap>();
    Shared<GemUserEventPvp> Pvp;
    // The keys are the ids of the rewards, the same as in the event's definition.
    Shared<RewardMap> Rewards = std::make_shared<RewardMap>();
    // Null unless the service was asked to include it.
    Shared<GemEvent> Event;
    // Read it with GetData. It is shared with those who read it, so only SetData and the client change it.
    Dictionary Data{nullptr};
    GemTime CreatedAt;
    GemTime StartedAt;
    GemTime StartsAt;
    GemTime UpdatedAt;
    GemTime EndsAt;
    GemTime CompletedAt;
    // Whether there are changes that the service has not confirmed. Only the client has this flag.
    bool Offline = false;

    GemEventCategory Category() const { return Event ? Event->EventCategory : GemEventCategory::Solo; }

    template <typename T>
    T GetData() const {
        return ReadData<T>(Data);
    }
    // Keeps a copy of the data; null clears it. Throws an ArgumentError if the data gives no JSON object.
    template <typename T>
    void SetData(const T &data) {
        Data = MakeData(data);
    }
    // Makes the tree for SetData, which shares nothing with its source. A class that isn't described needs a function
    // ToData().
    template <typename T>
    static Dictionary MakeData(const T &data) {
        if constexpr (requires { Dictionary(data.ToData()); })
            return MakeData(data.ToData());
        else if constexpr (std::same_as<T, std::nullptr_t>)
            return nullptr;
        else
            return MakeData(FieldType::Of<T>(), &data);
    }

    // The copy shares the scores, rewards, definition, data and groups; all else is its own.
    GemUserEventPtr Clone() const { return std::make_shared<GemUserEvent>(*this); }
    GemUserEventPtr DeepCopy() const;
    // Compares the JSON of both, without the order of keys.
    bool operator==(const GemUserEvent &other) const;
    std::string DeterministicJson() const;
    size_t GetHashCode() const;
    // Returns the event as JSON.
    std::string ToString() const;

    // The operations of IGemService on this event, which must be held by a GemUserEventPtr.
    GemUserEventFuture Start();
    GemUserEventFuture Complete();
    GemUserEventFuture UpdateScore(const std::string &scoreId, int32_t value);
    template <typename T>
    GemUserEventFuture UpdateData(const T &data) {
        return UpdateDataTree([&] { return MakeData(data); });
    }
    GemUserEventFuture ClaimReward(const std::string &rewardId);
    GemUserEventFuture ClaimRewards(const std::vector<std::string> &rewardIds);

    // The folder for the client's copies of events; "gemuserevent" by default.
    static const std::filesystem::path &StorageDirectory();
    static void SetStorageDirectory(std::filesystem::path directory);
    static std::filesystem::path OfflineFilepathBuilder(std::string_view eventUuid);
    std::filesystem::path OfflineFilepath() const { return OfflineFilepathBuilder(Uuid); }

    // How MakeData writes records.
    static const CommonSdk::JsonSettings &DataSerializer();
    static void SetDataSerializer(const CommonSdk::JsonSettings &settings);

    static void Describe(TypeDescription<GemUserEvent> type);

private:
    friend struct Foundation::Detail::FieldKind<GemUserEvent>;

    static Dictionary MakeData(const FieldType &type, const void *data);
    GemUserEventFuture UpdateDataTree(const std::function<Dictionary()> &makeData);
    // Called after the event was read from JSON.
    void AssignCustomRewardsFromStateData();
};

// Writes all members, and enumerations by name: for the service and for files.
inline constexpr CommonSdk::JsonSettings PlainWriter{.namesEnums = true};
inline constexpr CommonSdk::JsonSettings NullOmittingWriter{.namesEnums = true, .omitsNulls = true};

}

template <>
struct Foundation::Detail::FieldKind<Kelvane::GemSdk::GemUserEvent> {
    static constexpr bool isOpaque = false;
    static const FieldType &Get();
};
