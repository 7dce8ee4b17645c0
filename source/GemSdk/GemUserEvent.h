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
    // Once it is earned.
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
    // By their ids.
    OrderedMap<GemUserEventPvpUser> Users;

    static void Describe(TypeDescription<GemUserEventPvpGroup> type);
};

struct GemUserEventPvp {
    // From 1, once the event is over.
    std::optional<int32_t> FinalPosition;
    std::string BucketId;
    // The player's own group.
    std::string GroupId;
    OrderedMap<GemUserEventPvpGroup> Groups;

    // Or none.
    const GemUserEventPvpGroup *GetUserGroup() const { return Groups.Find(GroupId); }

    static void Describe(TypeDescription<GemUserEventPvp> type);
};

struct GemUserEvent;
using GemUserEventPtr = std::shared_ptr<GemUserEvent>;
using GemUserEventFuture = std::shared_ptr<CommonSdk::IFuture<GemUserEventPtr>>;

// The client changes it in place, and hands the same object back.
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
    // By their ids, which the definition's rewards have too.
    Shared<RewardMap> Rewards = std::make_shared<RewardMap>();
    // Where the service was asked to include it.
    Shared<GemEvent> Event;
    // Read it with GetData. It is shared with those who read it, so only SetData and the client change it.
    Dictionary Data{nullptr};
    GemTime CreatedAt;
    GemTime StartedAt;
    GemTime StartsAt;
    GemTime UpdatedAt;
    GemTime EndsAt;
    GemTime CompletedAt;
    // There are changes that the service has not confirmed. Only the client knows of this.
    bool Offline = false;

    GemEventCategory Category() const { return Event ? Event->EventCategory : GemEventCategory::Solo; }

    template <typename T>
    T GetData() const {
        return ReadData<T>(Data);
    }
    // A copy of it; none clears the data. What gives no JSON object is an ArgumentError.
    template <typename T>
    void SetData(const T &data) {
        Data = MakeData(data);
    }
    // Such data, with nothing in common with what it is made of. A class that isn't described has a function ToData().
    template <typename T>
    static Dictionary MakeData(const T &data) {
        if constexpr (requires { Dictionary(data.ToData()); })
            return MakeData(data.ToData());
        else if constexpr (std::same_as<T, std::nullptr_t>)
            return nullptr;
        else
            return MakeData(FieldType::Of<T>(), &data);
    }

    // The copy has the same scores, rewards, definition, data and groups, and all else for itself.
    GemUserEventPtr Clone() const { return std::make_shared<GemUserEvent>(*this); }
    // Nothing in common.
    GemUserEventPtr DeepCopy() const;
    // By the JSON of both, in which the order of keys counts for nothing.
    bool operator==(const GemUserEvent &other) const;
    std::string DeterministicJson() const;
    // Alike for events that are equal.
    size_t GetHashCode() const;
    // As JSON.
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

    // Where the client keeps its copies of events, until it is told otherwise "gemuserevent".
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
    // After it was read from JSON.
    void AssignCustomRewardsFromStateData();
};

// All members, enumerations by name: for the service and for files.
inline constexpr CommonSdk::JsonSettings PlainWriter{.namesEnums = true};
inline constexpr CommonSdk::JsonSettings NullOmittingWriter{.namesEnums = true, .omitsNulls = true};

}

template <>
struct Foundation::Detail::FieldKind<Kelvane::GemSdk::GemUserEvent> {
    static constexpr bool isOpaque = false;
    static const FieldType &Get();
};
