#pragma once

#include "Game/EventKit/IEventTraits.h"

#include "Foundation/Asset.h"
#include "Foundation/Lenient.h"

namespace Tarrowby {

// An event with windows of time in which something counts for more.
class ITimedEventBonusProvider : public virtual Norvex::IHasConfigData, public virtual IHasStateData {
public:
    virtual bool IsBonusActivationAllowed() const = 0;
    // 0 for an event without a start.
    virtual int64_t EventStartTimeSeconds() const = 0;
};

// Tells which of an event's bonus windows is open. A window only counts after it was activated, which the event's popup
// does when it is shown. The windows are the event's setting "bonuses", in the order of time:
//
//     {"startTimeOffsetSeconds": 3600, "durationSeconds": 1800, "tokensPerWin": 2}
//
// All times are in seconds. While the event allows no bonuses, no window is found.
class MultiTimedEventBonusComponent final : public DataAsset, public Norvex::IEventModelHolder {
public:
    struct TimeInfo {
        int64_t durationSeconds = -1;
        int64_t secondsLeft = -1;
        bool operator==(const TimeInfo &) const = default;
    };

    Norvex::IEventModel *EventModel() const override { return eventModel; }
    // Throws a CastError for a model that is no ITimedEventBonusProvider.
    void SetEventModel(Norvex::IEventModel *model) override;

    // The setting "bonuses", or null.
    List BonusesList() const;
    bool BonusActivationAllowed() const { return provider && provider->IsBonusActivationAllowed(); }
    // The index of the window that was activated last; -1 before the first.
    int32_t ActivatedBonusIndex() const { return GetStateData<int32_t>(activatedBonusIndexKey, -1); }
    void SetActivatedBonusIndex(int32_t value) { SetStateData(activatedBonusIndexKey, value); }

    // The index of the bonus whose time window is open, activated or not.
    std::optional<int32_t> TryGetAvailableBonusIndex() const;
    bool CanActivateBonuses() const { return TryGetBonusIndexToActivate().has_value(); }
    bool TryActivateBonuses();
    // The times of the bonus window that is open now; nullopt if there is none, or if it hasn't been activated.
    std::optional<TimeInfo> TryGetActivatedBonusTimeInfo() const;
    template <typename T>
    std::optional<T> TryGetActivatedBonusValue(std::string_view bonusId) const {
        const std::optional<Window> window = FindActivatedWindow();
        return window ? Lenient<T>(window->settings, bonusId) : std::nullopt;
    }
    std::optional<int64_t> TryGetShortestTimeUntilNextBonus() const;
    // The next bonus window to open. secondsLeft is the time until it closes again.
    std::optional<TimeInfo> TryGetNextBonusTimeInfo() const;

    template <typename T>
    T GetStateData(std::string_view name, const std::type_identity_t<T> &defaultValue) const {
        return provider ? provider->GetStateData<T>(name, defaultValue) : defaultValue;
    }
    void SetStateData(std::string_view name, const Value &value) {
        if (provider)
            provider->SetStateData(name, value);
    }

    static void Describe(TypeDescription<MultiTimedEventBonusComponent> type);

private:
    static constexpr std::string_view activatedBonusIndexKey = "activatedBonusIndex";

    struct Window {
        int32_t index;
        Dictionary settings;
        // In Unix seconds.
        int64_t opens;
        int64_t duration;
    };
    template <typename Rule>
    std::optional<Window> FindWindow(Rule fits) const;
    std::optional<Window> FindOpenWindow() const;
    std::optional<Window> FindActivatedWindow() const;
    std::optional<int32_t> TryGetBonusIndexToActivate() const;

    Norvex::IEventModel *eventModel = nullptr;
    ITimedEventBonusProvider *provider = nullptr;
};

}
