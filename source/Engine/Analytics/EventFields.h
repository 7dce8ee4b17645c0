#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <type_traits>

// Interfaces for the values that analytics reads from events of any class.
//
// An event implements an interface with its public field of the same name:
//
//     struct LevelUpEvent : FlowEvent<LevelUpEvent>, Tells<LevelUpEvent, IItemIDEvent> {
//         std::string ItemID;
//     };
//
// Its subclasses inherit this. An event that computes a value implements the interface itself. EVENT_FIELD defines a
// new interface.
namespace Norvex {

template <typename Event, typename... Interfaces>
struct Tells : Interfaces::template From<Event>... {};

#define EVENT_FIELD(Interface, Kind, Field)                                                                            \
    class Interface {                                                                                                  \
    public:                                                                                                            \
        template <typename Event>                                                                                      \
        struct From;                                                                                                   \
        virtual ~Interface() = default;                                                                                \
        virtual Kind Field() const = 0;                                                                                \
    };                                                                                                                 \
    template <typename Event>                                                                                          \
    struct Interface::From : Interface {                                                                               \
        Kind Field() const override { return static_cast<const Event &>(*this).Field; }                                \
    };

EVENT_FIELD(IItemIDEvent, std::string, ItemID)
EVENT_FIELD(ICategoryIDEvent, std::string, CategoryID)
EVENT_FIELD(IAmountEvent, int32_t, Amount)
EVENT_FIELD(ICurrencyEvent, std::string, Currency)
EVENT_FIELD(IBundleIDEvent, std::string, BundleID)
EVENT_FIELD(IItemQuantityEvent, int32_t, ItemQuantity)
// In milliseconds.
EVENT_FIELD(ITimeSpanEvent, int64_t, TimeSpan)
// Where the player asked to log in; empty if the game has begun the login by itself.
EVENT_FIELD(ISocialReferrerEvent, std::string, SocialReferrer)
EVENT_FIELD(IEventId, std::string, EventId)
EVENT_FIELD(IAchievementId, std::string, AchievementId)
EVENT_FIELD(ISourceEvent, std::string, Source)

// An event that changes how much the player has of an item, so that analytics can report the new amount. Includes
// ICurrencyEvent and IItemIDEvent.
class IItemBalanceEvent : public ICurrencyEvent, public IItemIDEvent {
public:
    template <typename Event>
    struct From;
};
template <typename Event>
struct IItemBalanceEvent::From : IItemBalanceEvent {
    std::string Currency() const override { return static_cast<const Event &>(*this).Currency; }
    std::string ItemID() const override { return static_cast<const Event &>(*this).ItemID; }
};

// The category and state that analytics reports for an event such as a click. Implemented by the event's class, and by
// components that describe the clicks on their button or badge.
class ICategoryAndStateProvider {
public:
    template <typename Event>
    struct From;
    virtual ~ICategoryAndStateProvider() = default;
    virtual std::string Category() const = 0;
    virtual std::string State() const = 0;
};
template <typename Event>
struct ICategoryAndStateProvider::From : ICategoryAndStateProvider {
    std::string Category() const override { return static_cast<const Event &>(*this).Category; }
    std::string State() const override { return static_cast<const Event &>(*this).State; }
};

// Further values of an event, by their names.
using AnalyticsData = std::optional<std::map<std::string, std::string>>;

class IDataEvent {
public:
    template <typename Event>
    struct From;
    virtual ~IDataEvent() = default;
    virtual AnalyticsData Data() const = 0;
};
// Implements IDataEvent with the event's field Data. The field may also be a plain map: an empty one is returned as
// nullopt.
template <typename Event>
struct IDataEvent::From : IDataEvent {
    AnalyticsData Data() const override {
        const auto &data = static_cast<const Event &>(*this).Data;
        if constexpr (std::is_same_v<std::remove_cvref_t<decltype(data)>, AnalyticsData>)
            return data;
        else
            return data.empty() ? std::nullopt : AnalyticsData(data);
    }
};

}
