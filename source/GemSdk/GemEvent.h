#pragma once

#include "CommonSdk/Utils/JsonExtensions.h"
#include "GemSdk/GemRecord.h"

#include <concepts>

// A live event as the service defines it, the same for all players.
namespace Kelvane::GemSdk {

enum class GemEventCategory : int32_t { Solo, Pvp, Offline };
enum class GemEventRewardType : int32_t { Progress, Final };
enum class GemEventTarget : int32_t { Individual, Group };

using ScoreMap = OrderedMap<int32_t>;
using ItemMap = OrderedMap<int32_t>;

// Reads a record's free-form data as any type that JSON can fill, or that can be made of a dictionary. Without data,
// the result is empty.
//
// Dictionaries in the result are the record's own: don't change them. To read what no field takes, a described class
// can declare `void ReadRest(const Dictionary &data)`.
template <typename T>
T ReadData(const Dictionary &data) {
    if constexpr (std::constructible_from<T, const Dictionary &>) {
        return T(data);
    } else {
        T result{};
        if (data) {
            CommonSdk::PopulateFromTree(data, result);
            if constexpr (requires { result.ReadRest(data); })
                result.ReadRest(data);
        }
        return result;
    }
}

struct GemEventScoring {
    // The types of scores that count.
    std::vector<std::string> Types;

    static void Describe(TypeDescription<GemEventScoring> type);
};

struct GemEventTiming {
    GemDuration FetchDuration;
    // How long an Offline event runs if it is started without an end.
    GemDuration Duration;
    GemDuration ExpireDuration;

    static void Describe(TypeDescription<GemEventTiming> type);
};

struct GemEventPvp {
    int32_t GroupSize = 0;
    bool RankDownTies = false;

    static void Describe(TypeDescription<GemEventPvp> type);
};

struct GemEventReward {
    GemEventRewardType Type = GemEventRewardType::Progress;
    GemEventTarget Target = GemEventTarget::Individual;
    // A Progress reward is won when all these scores are reached.
    Shared<ScoreMap> AtScores;
    // The items that claiming the reward grants, and how many of each.
    Shared<ItemMap> Items;
    Dictionary Data{nullptr};

    template <typename T>
    T GetData() const {
        return ReadData<T>(Data);
    }

    static void Describe(TypeDescription<GemEventReward> type);
};

struct GemEventTriggerDate {
    GemTime Start;
    GemTime End;

    static void Describe(TypeDescription<GemEventTriggerDate> type);
};

struct GemEventTriggers {
    std::optional<GemEventTriggerDate> TriggerDate;

    static void Describe(TypeDescription<GemEventTriggers> type);
};

struct GemEvent {
    using RewardMap = OrderedMap<GemEventReward>;

    std::string Id;
    GemEventCategory EventCategory = GemEventCategory::Solo;
    std::string EventType;
    std::optional<GemEventPvp> Pvp;
    std::optional<GemEventScoring> Scoring;
    std::optional<GemEventTiming> Timing;
    std::optional<GemEventTriggers> Triggers;
    // The keys are the ids of the rewards.
    Shared<RewardMap> Rewards;
    Dictionary Data{nullptr};

    template <typename T>
    T GetData() const {
        return ReadData<T>(Data);
    }

    // As JSON, without null values.
    std::string ToString() const;
    static void Describe(TypeDescription<GemEvent> type);
};

}
