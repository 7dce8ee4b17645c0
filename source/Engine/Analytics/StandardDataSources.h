#pragma once

#include "Engine/Analytics/DataSourceAggregator.h"
#include "Foundation/Lenient.h"
#include "Hostside/Frames/Routine.h"

namespace gs {
class Client;
}

// The data sources that every game has. To report other values, a game lists a subclass instead.
namespace Norvex {

class AsyncService;
class EventService;
class IConnectionService;
class IFacebookService;
class IUserStateService;
struct PurchaseInitiatedEvent;

class ABGroupDataSource final : public AnalyticsDataSource {
public:
    ABGroupDataSource();
    static void Describe(TypeDescription<ABGroupDataSource> type);
};

class AppConfigDataSource final : public AnalyticsDataSource {
public:
    AppConfigDataSource();
    static void Describe(TypeDescription<AppConfigDataSource> type);
};

// Provides values of events that implement interfaces of EventFields.h, such as the ItemID of an IItemIDEvent.
class ContextualDataSource : public AnalyticsDataSource {
public:
    ContextualDataSource();
    static void Describe(TypeDescription<ContextualDataSource> type);

protected:
    virtual std::string BundleID(const IBundleIDEvent &event) const { return event.BundleID(); }
    virtual std::string Currency(const ICurrencyEvent &event) const { return event.Currency(); }
};

class FacebookDataSource : public AnalyticsDataSource {
public:
    explicit FacebookDataSource(IFacebookService &facebook);
    static void Describe(TypeDescription<FacebookDataSource> type);

protected:
    virtual std::string NetworkID() const { return "FB"; }
    // Reads a value from the social network's data about the player, which may be null.
    template <typename T>
    static auto GetData(std::string_view key, const Dictionary &data) {
        return ReadTyped<T>(ValueAt(data, key));
    }

    IFacebookService &facebook;
};

class PurchaseFailureDataSource final : public AnalyticsDataSource {
public:
    PurchaseFailureDataSource();
    static void Describe(TypeDescription<PurchaseFailureDataSource> type);
};

class ReceiptDataSource final : public AnalyticsDataSource {
public:
    explicit ReceiptDataSource(EventService &events);
    static void Describe(TypeDescription<ReceiptDataSource> type);

private:
    void OnPurchaseInitiated(PurchaseInitiatedEvent &event);
    std::string ItemSKU(const IGameEvent &event);

    // The item that the player last tried to buy, until the end of the attempt is reported.
    std::string lastSKUTried;
};

// Provides the fields that describe the session, the device and its connection. Also sends the SessionDataEvent.
class SessionDataSource final : public AnalyticsDataSource {
public:
    static constexpr float CLIENT_ID_POLL_INTERVAL = 1;
    static constexpr int32_t MAX_POLL_ATTEMPTS = 60;

    SessionDataSource(IConnectionService &connection, IUserStateService &user, gs::Client &client, EventService &events,
                      AsyncService &async);
    static void Describe(TypeDescription<SessionDataSource> type);

    bool HavePushToken() const;

private:
    Routine SendSessionData();
    void DispatchSessionDataEvent();

    IConnectionService &connection;
    IUserStateService &user;
    gs::Client &client;
    EventService &events;
};

class SocialDataSource final : public AnalyticsDataSource {
public:
    SocialDataSource();
    static void Describe(TypeDescription<SocialDataSource> type);
};

class StoreClickDataSource final : public AnalyticsDataSource {
public:
    StoreClickDataSource();
    static void Describe(TypeDescription<StoreClickDataSource> type);
};

class TimeSpanDataSource final : public AnalyticsDataSource {
public:
    TimeSpanDataSource();
    static void Describe(TypeDescription<TimeSpanDataSource> type);
};

class TutorialDataSource final : public AnalyticsDataSource {
public:
    TutorialDataSource();
    static void Describe(TypeDescription<TutorialDataSource> type);
};

}
