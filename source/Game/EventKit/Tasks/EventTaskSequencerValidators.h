#pragma once

#include "Game/EventKit/Tasks/IEventTaskSequencerData.h"

#include "Foundation/Asset.h"

#include <optional>

namespace Tarrowby {

template <typename TData>
class IEventTaskSequencerValidator {
public:
    virtual ~IEventTaskSequencerValidator() = default;
    // Null is never valid.
    virtual bool IsValid(const TData *data) const = 0;
};

// A designers' condition for changing from one state of a task to another.
class EventTaskSequencerValidator : public DataAsset {
public:
    // nullopt if the data isn't of the class that this validator is for.
    virtual std::optional<bool> Judge(const IEventTaskSequencerData *data) const = 0;

    static void Describe(TypeDescription<EventTaskSequencerValidator> type);
};

template <typename TData>
class EventTaskSequencerValidatorOf : public EventTaskSequencerValidator, public IEventTaskSequencerValidator<TData> {
public:
    std::optional<bool> Judge(const IEventTaskSequencerData *data) const final {
        const auto *typed = dynamic_cast<const TData *>(data);
        return data && !typed ? std::nullopt : std::optional(this->IsValid(typed));
    }
};

// Checks a flag among the data's named values.
class BooleanDataEventTaskSequencerValidator final : public EventTaskSequencerValidatorOf<IEventTaskSequencerData> {
public:
    bool IsValid(const IEventTaskSequencerData *data) const override;
    static void Describe(TypeDescription<BooleanDataEventTaskSequencerValidator> type);

private:
    std::string keyToCompare;
    bool requiredValue = false;
};

class OptInEventTaskSequencerDataHelper {
public:
    using Range = IOptInEventTaskSequencerData::Range;

    // Returns what is left of the duration; never negative.
    static int64_t GetRemaining(int64_t startedVal, int64_t durationVal, int64_t currentVal);
    // Returns the milliseconds until the player may join again; 0 or less once he may.
    static int64_t GetTillNextOptInRemaining(int64_t previousOptInEndWonVal, int64_t currentVal) {
        return previousOptInEndWonVal - currentVal;
    }
    // The first range that holds the value, or nullopt.
    static std::optional<Range> ActiveSuppression(const std::vector<Range> &ranges, int64_t currentVal);
    // Whether ActiveSuppression returns a range. Sets "range" to that range, or to (0, 0) if there is none.
    static bool SuppressionIsActive(const std::vector<Range> &ranges, int64_t currentVal, Range &range);
    static int64_t GetSuppressionRemaining(const std::vector<Range> &ranges, int64_t currentVal);
};

// Checks whether a period of the event, such as that for joining, still has time left. With hasRemaining = false,
// checks that it is over.
class OptInEventTaskSequencerValidator : public EventTaskSequencerValidatorOf<IOptInEventTaskSequencerData> {
public:
    enum class RemainingType : int32_t { OptIn, Task, Locked, TillNext, Suppression };

    bool IsValid(const IOptInEventTaskSequencerData *data) const override;
    int64_t CalculateRemaining(const IOptInEventTaskSequencerData &data) const;
    bool IsValidRemaining(int64_t remaining) const { return (remaining > 0) == hasRemaining; }

    static void Describe(TypeDescription<OptInEventTaskSequencerValidator> type);

protected:
    // The current time, or whatever else a subclass measures the periods by.
    virtual int64_t GetCurrentValueForRemaining() const = 0;

private:
    RemainingType remainingType = RemainingType::OptIn;
    bool hasRemaining = false;
};

// Checks whether a period of the event, such as that for joining, is running or over. Times are in milliseconds.
class TimeOptInEventTaskSequencerValidator final : public OptInEventTaskSequencerValidator {
public:
    static void Describe(TypeDescription<TimeOptInEventTaskSequencerValidator> type);

protected:
    int64_t GetCurrentValueForRemaining() const override;
};

class WinStreakEventTaskSequencerValidator final
    : public EventTaskSequencerValidatorOf<IWinStreakEventTaskSequencerData> {
public:
    bool IsValid(const IWinStreakEventTaskSequencerData *data) const override {
        return data && data->CurrentWinStreakCount() >= data->WinStreakGoal();
    }
    static void Describe(TypeDescription<WinStreakEventTaskSequencerValidator> type);
};

}
